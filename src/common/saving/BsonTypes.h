#pragma once

// The element types of BSON that we write; every other type is passed over when reading.
namespace Veskaran::Common::BsonType {

enum : char {
    Real = 0x01,
    Text = 0x02,
    Document = 0x03,
    List = 0x04,
    Binary = 0x05,
    ObjectId = 0x07,
    Boolean = 0x08,
    Date = 0x09,
    Null = 0x0A,
    Integer32 = 0x10,
    Timestamp = 0x11,
    Integer64 = 0x12,
};

}  // namespace Veskaran::Common::BsonType
