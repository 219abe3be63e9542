using System.Buffers.Binary;
using System.Text;
using SkiaSharp;

namespace Varnolo.Ui.Menus.Wardrobe;

/// <summary>Saves pictures as PNG files, with their titles as file names.</summary>
/// <param name="folder">The folder for the files.</param>
internal sealed class PictureSaver(string folder)
{
    private const int MaxNameLength = 80;

    /// <summary>The length of a PNG file's signature and first chunk, in bytes. Text chunks can be inserted after that.</summary>
    private const int HeadLength = 33;

    /// <summary>The lengths of a chunk's parts, in bytes. Its content is between the type and the checksum.</summary>
    private const int ChunkLengthSize = 4, ChunkTypeSize = 4, ChunkChecksumSize = 4;

    private const uint ChecksumPolynomial = 0xEDB88320;

    private static PictureSaver Default => new(Environment.GetFolderPath(Environment.SpecialFolder.MyPictures, Environment.SpecialFolderOption.Create));

    /// <summary>Saves a picture in the user's picture folder and returns its path.</summary>
    /// <param name="picture">The content of an image file in any common format.</param>
    public static string SavePicture(byte[] picture, string title, string description) => Default.Save(picture, title, description);

    public string Save(byte[] picture, string title, string description)
    {
        using var image = SKImage.FromEncodedData(picture) ?? throw new InvalidDataException($"[PictureSaver] '{title}' is not a picture");
        using var data = image.Encode(SKEncodedImageFormat.Png, 100);
        Directory.CreateDirectory(folder);
        using var file = CreateFile(CleanName(title));
        file.Write(data.Span[..HeadLength]);
        file.Write(MakeTextChunk("Description", description));
        file.Write(data.Span[HeadLength..]);
        return file.Name;
    }

    /// <summary>Creates a file with this name, or with a number added if the name is taken.</summary>
    private FileStream CreateFile(string name)
    {
        for (var number = 1; ; number++)
        {
            var path = Path.Combine(folder, number == 1 ? $"{name}.png" : $"{name} ({number}).png");
            if (!File.Exists(path)) return new(path, FileMode.CreateNew);
        }
    }

    private static string CleanName(string title)
    {
        var validLetters = title.Select(static letter => IsValidInNames(letter) ? letter : ' ');
        var name = string.Concat(validLetters).Trim(' ', '.');
        if (name.Length > MaxNameLength) name = name[..MaxNameLength].TrimEnd();
        return name.Length > 0 ? name : "Picture";
    }

    // Checks the rules of all systems, because pictures are copied between them.
    private static bool IsValidInNames(char letter) => !char.IsControl(letter) && !"<>:\"/\\|?*".Contains(letter);

    /// <summary>Creates a text chunk as the file format requires: length, type, content and checksum.</summary>
    private static byte[] MakeTextChunk(string key, string text)
    {
        // Between the key and the text: the end of the key, no compression, an empty language and an empty translated key.
        byte[] options = [0, 0, 0, 0, 0];
        byte[] typeAndContent = [.. "iTXt"u8, .. Encoding.ASCII.GetBytes(key), .. options, .. Encoding.UTF8.GetBytes(text)];
        var checksumStart = ChunkLengthSize + typeAndContent.Length;
        var chunk = new byte[checksumStart + ChunkChecksumSize];
        BinaryPrimitives.WriteInt32BigEndian(chunk, typeAndContent.Length - ChunkTypeSize);
        typeAndContent.CopyTo(chunk, ChunkLengthSize);
        BinaryPrimitives.WriteUInt32BigEndian(chunk.AsSpan(checksumStart), GetChecksum(typeAndContent));
        return chunk;
    }

    private static uint GetChecksum(ReadOnlySpan<byte> bytes)
    {
        var sum = uint.MaxValue;
        foreach (var value in bytes)
        {
            sum ^= value;
            for (var bit = 0; bit < 8; bit++)
            {
                var isLowestBitSet = (sum & 1) == 1;
                sum >>= 1;
                if (isLowestBitSet) sum ^= ChecksumPolynomial;
            }
        }
        return ~sum;
    }

    /// <summary>Saves pictures in the background.</summary>
    public static class Threaded
    {
        public static void SavePicture(byte[] picture, string title, string description)
        {
            var thread = new Thread(Save) { IsBackground = true, Name = "Picture" };
            thread.Start();

            void Save()
            {
                try
                {
                    PictureSaver.SavePicture(picture, title, description);
                }
                catch (Exception exception)
                {
                    Log.Exception(exception, "[PictureSaver] Could not save a picture");
                }
            }
        }
    }
}
