using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text;
using static Release.SealCheck;

namespace Release;

/// <summary>Checks the signature of one program or library, for <see cref="SealCheck"/>.</summary>
sealed class SignatureCheck
{
    private const int HeaderLength = 32, PageLength = 4096, HashLength = 32;

    /// <summary>The kinds of commands at the beginning of a file.</summary>
    private const int SegmentCommand = 0x19, SignatureCommand = 0x1D;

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
        Demand(
            ReadDirectory(0) == 0xFADE0C02 && ReadDirectory(12) == 2 && Directory[36..40] is [HashLength, 2, _, 12],
            file, "has an unexpected kind of signature");
    }

    private byte[] Directory => _parts[0];

    private string Identifier => Encoding.UTF8.GetString(Directory.AsSpan((int)ReadDirectory(20))).Split('\0')[0];

    /// <summary>The position of the pages' hashes in the directory. The hashes of other content are before it, in reverse order.</summary>
    private int HashesStart => (int)ReadDirectory(16);

    private int SlotCount => (int)ReadDirectory(24);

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
        Demand(ReadDirectory(32) == _signatureStart, _file, "is not signed up to its end");
        var pages = (int)ReadDirectory(28);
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
        for (var commandsLeft = Read(16); commandsLeft > 0; commandsLeft--)
        {
            if (Read(command) == SignatureCommand)
            {
                signatureStart = Read(command + 8);
                signatureLength = Read(command + 12);
            }
            // The last segment contains the signature.
            if (Read(command) == SegmentCommand && Encoding.ASCII.GetString(_image, command + 8, 10) == "__LINKEDIT")
            {
                linkEnd = Read(command + 40) + Read(command + 48);
                Demand(Read(command + 32) >= Read(command + 48), _file, "is longer than the memory it requests");
            }
            command += Read(command + 4);
        }
        Demand(command == HeaderLength + Read(20), _file, "states the wrong length for its commands");
        Demand(signatureStart > 0 && signatureStart % 16 == 0, _file, "is not signed");
        Demand(linkEnd == _image.Length && signatureStart + signatureLength == _image.Length, _file, "does not end with its signature");
        return signatureStart;
    }

    private Dictionary<uint, byte[]> ReadParts()
    {
        var signature = _image.AsSpan(_signatureStart);
        Demand(ReadBigEndian(signature, 0) == 0xFADE0CC0 && ReadBigEndian(signature, 4) <= signature.Length, _file, "has no list of signatures");
        var parts = new Dictionary<uint, byte[]>();
        for (var i = 0; i < ReadBigEndian(signature, 8); i++)
        {
            var start = (int)ReadBigEndian(signature, 16 + 8 * i);
            parts.Add(ReadBigEndian(signature, 12 + 8 * i), signature.Slice(start, (int)ReadBigEndian(signature, start + 4)).ToArray());
        }
        return parts;
    }

    private int Read(int offset) => BinaryPrimitives.ReadInt32LittleEndian(_image.AsSpan(offset));

    private uint ReadDirectory(int offset) => ReadBigEndian(Directory, offset);

    private static uint ReadBigEndian(ReadOnlySpan<byte> bytes, int offset) => BinaryPrimitives.ReadUInt32BigEndian(bytes[offset..]);
}
