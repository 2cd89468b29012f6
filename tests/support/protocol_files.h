#pragma once

#include <google/protobuf/descriptor.h>
#include <google/protobuf/descriptor.pb.h>

#include <fstream>
#include <stdexcept>
#include <vector>

/// Every message and service, from the set that the build writes: the linker drops generated code that no test
/// mentions.
struct ProtocolFiles {
    google::protobuf::DescriptorPool pool;
    std::vector<const google::protobuf::FileDescriptor*> files;

    ProtocolFiles() {
        std::ifstream stream(PROGRAMS "/generated/protocol.desc", std::ios::binary);
        google::protobuf::FileDescriptorSet set;
        if (!set.ParseFromIstream(&stream)) throw std::runtime_error("the protocol's descriptions cannot be read");
        for (const google::protobuf::FileDescriptorProto& file : set.file()) files.push_back(pool.BuildFile(file));
    }
};
