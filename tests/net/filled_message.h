/*
 * Fills a message through reflection, so that tests can check any type for a loss on the way
 * without knowing its fields. The values depend on field number and depth alone, so filling the
 * same type twice gives equal messages.
 */
#pragma once

#include <google/protobuf/message.h>

/// Gives every field of a message a value of its own, nested messages included.
inline void fill(google::protobuf::Message& message, int depth = 0) {
    using google::protobuf::FieldDescriptor;
    const auto* reflection = message.GetReflection();
    const auto* type = message.GetDescriptor();
    for (int i = 0; i < type->field_count(); i++) {
        const FieldDescriptor* field = type->field(i);
        // Neighbouring fields get different numbers, and none is 0, which proto3 would leave out
        // when writing. Field 5 gives 16 at the top and 17 one level down.
        const int number = 3 * field->number() + depth + 1;
        // Repeated fields get the value twice, so that a list cut to one element is noticed.
        const auto put = [&](auto set, auto add, auto value) {
            if (!field->is_repeated()) return (reflection->*set)(&message, field, value);
            (reflection->*add)(&message, field, value);
            (reflection->*add)(&message, field, value);
        };
        using R = google::protobuf::Reflection;
        switch (field->cpp_type()) {
            case FieldDescriptor::CPPTYPE_INT32:
                // Negative, to cover the sign as well.
                put(&R::SetInt32, &R::AddInt32, -number);
                break;
            case FieldDescriptor::CPPTYPE_INT64:
                put(&R::SetInt64, &R::AddInt64, -number);
                break;
            case FieldDescriptor::CPPTYPE_UINT32:
                put(&R::SetUInt32, &R::AddUInt32, static_cast<std::uint32_t>(number));
                break;
            case FieldDescriptor::CPPTYPE_UINT64:
                put(&R::SetUInt64, &R::AddUInt64, static_cast<std::uint64_t>(number));
                break;
            case FieldDescriptor::CPPTYPE_DOUBLE:
                // Quarters are exact in binary, so the value survives a comparison for equality.
                put(&R::SetDouble, &R::AddDouble, number / 4.0);
                break;
            case FieldDescriptor::CPPTYPE_FLOAT:
                put(&R::SetFloat, &R::AddFloat, static_cast<float>(number) / 4);
                break;
            case FieldDescriptor::CPPTYPE_BOOL:
                put(&R::SetBool, &R::AddBool, true);
                break;
            case FieldDescriptor::CPPTYPE_ENUM:
                put(&R::SetEnumValue, &R::AddEnumValue, number);
                break;
            case FieldDescriptor::CPPTYPE_STRING:
                // The umlaut takes two bytes in UTF-8, so lengths in bytes and in characters
                // differ.
                put(&R::SetString, &R::AddString, field->name() + " ü " + std::to_string(number));
                break;
            case FieldDescriptor::CPPTYPE_MESSAGE:
                // Ends the recursion for types that contain themselves. Messages at depth 4 still
                // get their plain fields, but no further messages.
                if (depth > 3) break;
                fill(field->is_repeated() ? *reflection->AddMessage(&message, field)
                                          : *reflection->MutableMessage(&message, field),
                     depth + 1);
        }
    }
}
