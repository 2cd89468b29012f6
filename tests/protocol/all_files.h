#pragma once

#include <google/protobuf/descriptor.h>
#include <google/protobuf/descriptor.pb.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <fstream>
#include <vector>

/// Reads the set that the build writes: the linker drops generated code that no test mentions.
class AllFiles : public testing::Test {
  protected:
    void SetUp() override {
        std::ifstream stream(PROGRAMS "/generated/protocol.desc", std::ios::binary);
        google::protobuf::FileDescriptorSet set;
        ASSERT_TRUE(set.ParseFromIstream(&stream));
        for (const google::protobuf::FileDescriptorProto& file : set.file()) files_.push_back(pool_.BuildFile(file));
        ASSERT_EQ(std::count(files_.begin(), files_.end(), nullptr), 0);
    }

    google::protobuf::DescriptorPool pool_;
    std::vector<const google::protobuf::FileDescriptor*> files_;
};
