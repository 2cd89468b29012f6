/*
 * Turns a protobuf message into log text by walking its descriptor through reflection, so it needs
 * no code per message type. PrintInfo goes through the declared fields, set or not, and fieldText
 * picks the container or single-value form and then masks secrets. Only a response head leads back
 * into PrintInfo, so its own fields are masked in the same way.
 */
#include "core/tools/message_dump.h"

#include <fmt/format.h>
#include <google/protobuf/descriptor.h>
#include <google/protobuf/message.h>

#include "protocol/options.pb.h"

namespace {

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

/// Fields are called by their properties' names: "device_token" is DeviceToken.
std::string propertyName(const std::string& fieldName) {
    // Underscores are dropped and raise the next letter, so several in a row act as one: "a__b"
    // becomes "AB".
    std::string name;
    bool capital = true;
    for (const char letter : fieldName) {
        if (letter != '_')
            name += capital ? static_cast<char>(std::toupper(static_cast<unsigned char>(letter))) : letter;
        capital = letter == '_';
    }
    // The loop drops a final underscore as well; putting one back keeps "type_" (Type_) apart from
    // "type" (Type).
    if (fieldName.ends_with('_')) name += '_';
    return name;
}

std::string onOneLine(std::string text) {
    // Nothing takes the place of the removed characters, so fields follow each other directly:
    // "X=1", a line end and "Y=2" become "X=1Y=2".
    std::erase_if(text, [](char letter) { return letter == '\n' || letter == '\t'; });
    return text;
}

// Shows the element type and the count, not the elements: three int32 values give
// "RepeatedField<int32>3". message_type() is null for fields that hold no messages, hence the
// fallback.
std::string containerText(const Message& message, const FieldDescriptor& field) {
    const std::string element = field.message_type() ? field.message_type()->full_name() : field.cpp_type_name();
    return fmt::format("{}<{}>{}", field.is_map() ? "MapField" : "RepeatedField", element,
                       message.GetReflection()->FieldSize(message, &field));
}

// For single fields only: reflection treats these getters on a repeated field as a fatal error.
std::string valueText(const Message& message, const FieldDescriptor& field, int dep) {
    const google::protobuf::Reflection& reflection = *message.GetReflection();
    switch (field.cpp_type()) {
        case FieldDescriptor::CPPTYPE_INT32:
            return std::to_string(reflection.GetInt32(message, &field));
        case FieldDescriptor::CPPTYPE_INT64:
            return std::to_string(reflection.GetInt64(message, &field));
        case FieldDescriptor::CPPTYPE_UINT32:
            return std::to_string(reflection.GetUInt32(message, &field));
        case FieldDescriptor::CPPTYPE_UINT64:
            return std::to_string(reflection.GetUInt64(message, &field));
        case FieldDescriptor::CPPTYPE_DOUBLE:
            return fmt::to_string(reflection.GetDouble(message, &field));
        case FieldDescriptor::CPPTYPE_FLOAT:
            return fmt::to_string(reflection.GetFloat(message, &field));
        case FieldDescriptor::CPPTYPE_BOOL:
            return reflection.GetBool(message, &field) ? "True" : "False";
        case FieldDescriptor::CPPTYPE_ENUM: {
            const int number = reflection.GetEnumValue(message, &field);
            // An open enum can carry a number that this build has no name for; the number itself
            // is then shown.
            const auto* value = field.enum_type()->FindValueByNumber(number);
            return value ? value->name() : std::to_string(number);
        }
        case FieldDescriptor::CPPTYPE_STRING: {
            const std::string text = reflection.GetString(message, &field);
            // Raw bytes may not be readable text, so only their size is logged.
            return field.type() == FieldDescriptor::TYPE_BYTES ? fmt::format("{} bytes", text.size()) : text;
        }
        case FieldDescriptor::CPPTYPE_MESSAGE:
            break;
    }
    // Without this check an absent message would look present, because GetMessage returns the
    // default instance for it.
    if (!reflection.HasField(message, &field)) return "";
    const std::string& type = field.message_type()->full_name();
    if (type != "CommonRsp.RspHead") return type;
    // The depth only affects tabs, which onOneLine takes out again.
    return onOneLine(AUtils::PrintInfo(reflection.GetMessage(message, &field), dep + 1));
}

std::string fieldText(const Message& message, const FieldDescriptor& field, int dep) {
    std::string text = field.is_repeated() ? containerText(message, field) : valueText(message, field, dep);
    const google::protobuf::Reflection& reflection = *message.GetReflection();
    // HasField may not be asked about repeated fields, so those are judged by their size. An unset
    // secret keeps its plain empty form, which lets the log show whether one was there; for a
    // filled container the mask hides the count too.
    const bool filled =
        field.is_repeated() ? reflection.FieldSize(message, &field) > 0 : reflection.HasField(message, &field);
    return filled && field.options().GetExtension(protocol::secret) ? "***" : text;
}

}  // namespace

std::string AUtils::PrintInfo(const Message* message, int dep) {
    if (!message) return "null";
    const google::protobuf::Descriptor& type = *message->GetDescriptor();
    const std::string indent(static_cast<std::size_t>(dep), '\t');
    std::string text = type.name() + ":{";
    for (int i = 0; i < type.field_count(); i++) {
        const FieldDescriptor& field = *type.field(i);
        text += "\n\t" + indent + propertyName(field.name()) + "=" + fieldText(*message, field, dep);
    }
    return text + "\n" + indent + "}";
}
