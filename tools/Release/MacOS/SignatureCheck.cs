using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text;
using static Release.SealCheck;

namespace Release;

/// <summary>Checks the signature of one program or library, for <see cref="SealCheck"/>.</summary>
sealed class SignatureCheck
{
    private const int HeaderLength = 32, PageLengthExponent = 12, PageLength = 1 << PageLengthExponent, HashLength = 32;

    /// <summary>The kinds of commands at the beginning of a file.</summary>
    private const int SegmentCommand = 0x19, SignatureCommand = 0x1D;

    /// <summary>The positions of values in the file's header.</summary>
    private const int CommandCount = 16, CommandsLength = 20;

    /// <summary>The positions of values in the directory of hashes.</summary>
    private static class DirectoryField
    {
        public const int Kind = 0, Flags = 12, HashesStart = 16, IdentifierStart = 20, SlotCount = 24, PageCount = 28, SignedLength = 32, HashFormat = 36;
    }

    /// <summary>Where a signature has the hashes of the Info.plist, of its own requirements, and of the list of the application's files.</summary>
    private const int InfoSlot = 1, RequirementsSlot = 2, ListSlot = 3;

    private readonly string _file;
    private readonly byte[] _image;
    private readonly int _signatureStart;

    /// <summary>The parts of the signature by their numbers. Part 0 is the directory of hashes, and part 2 the requirements.</summary>
    private readonly Dictionary<uint, byte[]> _parts;

    /// <summary>Finds the signature. Throws if there is none, or if it isn't at the end of the file.</summary>
    public SignatureCheck(string file, byte[] image)
    {
        _file = file;
        _image = image;
        _signatureStart = FindSignature();
        _parts = ReadParts();
        const uint directoryKind = 0xFADE0C02, withoutDeveloper = 2;
        const byte sha256 = 2;
        var isDirectory = ReadDirectory(DirectoryField.Kind) == directoryKind && ReadDirectory(DirectoryField.Flags) == withoutDeveloper;
        var hasUsualHashes = Directory.AsSpan(DirectoryField.HashFormat) is [HashLength, sha256, _, PageLengthExponent, ..];
        Demand(isDirectory && hasUsualHashes, file, "has an unexpected kind of signature");
    }

    private byte[] Directory => _parts[0];

    private string Identifier => Encoding.UTF8.GetString(Directory.AsSpan((int)ReadDirectory(DirectoryField.IdentifierStart))).Split('\0')[0];

    /// <summary>The position of the pages' hashes in the directory. The hashes of other content are before it, in reverse order.</summary>
    private int HashesStart => (int)ReadDirectory(DirectoryField.HashesStart);

    private int SlotCount => (int)ReadDirectory(DirectoryField.SlotCount);

    /// <summary>Checks that the signature covers the whole file and, for the application's main program, the application's other files.</summary>
    /// <param name="identifier">The application's identifier, if this is its main program.</param>
    /// <param name="info">The application's Info.plist, if this is its main program.</param>
    /// <param name="list">The list of the application's files with their hashes, if this is its main program.</param>
    public void Check(string? identifier = null, byte[]? info = null, byte[]? list = null)
    {
        Demand(Identifier.Length > 0 && (identifier == null || Identifier == identifier), _file, $"is signed as '{Identifier}'");
        CheckPages();
        Demand(SlotCount >= (list == null ? RequirementsSlot : ListSlot), _file, "has a signature that covers too little");
        CheckSlots(new() { [InfoSlot] = info, [RequirementsSlot] = _parts[2], [ListSlot] = list });
    }

    private void CheckPages()
    {
        Demand(ReadDirectory(DirectoryField.SignedLength) == _signatureStart, _file, "is not signed up to its end");
        var pages = (int)ReadDirectory(DirectoryField.PageCount);
        Demand(
            pages == (_signatureStart + PageLength - 1) / PageLength && HashesStart + HashLength * pages == Directory.Length,
            _file, "is only partly signed");
        for (var i = 0; i < pages; i++)
        {
            var page = _image.AsSpan(PageLength * i, Math.Min(PageLength, _signatureStart - PageLength * i));
            Demand(GetHash(i).SequenceEqual(SHA256.HashData(page)), _file, $"differs from its signature on page {i}");
        }
    }

    /// <summary>Checks the hashes of other content. The hash of content that doesn't exist consists of zeros.</summary>
    private void CheckSlots(Dictionary<int, byte[]?> contents)
    {
        for (var slot = 1; slot <= SlotCount; slot++)
        {
            var expectedHash = contents.GetValueOrDefault(slot) is { } content ? SHA256.HashData(content) : new byte[HashLength];
            Demand(GetHash(-slot).SequenceEqual(expectedHash), _file, $"has a signature that covers something else in slot {slot}");
        }
    }

    private ReadOnlySpan<byte> GetHash(int index) => Directory.AsSpan(HashesStart + HashLength * index, HashLength);

    /// <summary>Returns the position of the signature, after checking that the last segment contains it and nothing follows.</summary>
    private int FindSignature()
    {
        int signatureStart = 0, signatureLength = 0, linkEnd = 0;
        var command = HeaderLength;
        for (var commandsLeft = Read(CommandCount); commandsLeft > 0; commandsLeft--)
        {
            var kind = Read(command);
            var commandLength = Read(command + 4);
            if (kind == SignatureCommand)
            {
                signatureStart = Read(command + 8);
                signatureLength = Read(command + 12);
            }
            // The last segment contains the signature.
            if (kind == SegmentCommand && Encoding.ASCII.GetString(_image, command + 8, 10) == "__LINKEDIT")
            {
                var memoryLength = Read(command + 32);
                var fileStart = Read(command + 40);
                var fileLength = Read(command + 48);
                linkEnd = fileStart + fileLength;
                Demand(memoryLength >= fileLength, _file, "is longer than the memory it requests");
            }
            command += commandLength;
        }
        Demand(command == HeaderLength + Read(CommandsLength), _file, "states the wrong length for its commands");
        Demand(signatureStart > 0 && signatureStart % 16 == 0, _file, "is not signed");
        Demand(linkEnd == _image.Length && signatureStart + signatureLength == _image.Length, _file, "does not end with its signature");
        return signatureStart;
    }

    private Dictionary<uint, byte[]> ReadParts()
    {
        const uint listKind = 0xFADE0CC0;
        const int entriesStart = 12, entryLength = 8;
        var signature = _image.AsSpan(_signatureStart);
        Demand(ReadBigEndian(signature, 0) == listKind && ReadBigEndian(signature, 4) <= signature.Length, _file, "has no list of signatures");
        var parts = new Dictionary<uint, byte[]>();
        var partCount = ReadBigEndian(signature, 8);
        for (var i = 0; i < partCount; i++)
        {
            var entry = entriesStart + entryLength * i;
            var number = ReadBigEndian(signature, entry);
            var start = (int)ReadBigEndian(signature, entry + 4);
            var length = (int)ReadBigEndian(signature, start + 4);
            parts.Add(number, signature.Slice(start, length).ToArray());
        }
        return parts;
    }

    private int Read(int offset) => BinaryPrimitives.ReadInt32LittleEndian(_image.AsSpan(offset));

    private uint ReadDirectory(int offset) => ReadBigEndian(Directory, offset);

    private static uint ReadBigEndian(ReadOnlySpan<byte> bytes, int offset) => BinaryPrimitives.ReadUInt32BigEndian(bytes[offset..]);
}
