using System.Buffers.Binary;
using System.Text;
using SkiaSharp;

namespace Varnolo.Ui.Menus.Wardrobe;

/// <summary>Puts pictures among the user's own, as PNG files called after their titles.</summary>
/// <param name="folder">Where they go.</param>
internal sealed class PictureSaver(string folder)
{
    private const int LongestName = 80;

    /// <summary>The signature and the first chunk, after which others may come.</summary>
    private const int HeadLength = 33;

    private static PictureSaver Own => new(Environment.GetFolderPath(Environment.SpecialFolder.MyPictures, Environment.SpecialFolderOption.Create));

    /// <summary>Answers where the picture is.</summary>
    /// <param name="picture">A file's content, in any usual format.</param>
    public static string SavePicture(byte[] picture, string title, string description) => Own.Save(picture, title, description);

    public string Save(byte[] picture, string title, string description)
    {
        using var image = SKImage.FromEncodedData(picture) ?? throw new InvalidDataException($"[PictureSaver] '{title}' is no picture");
        using var data = image.Encode(SKEncodedImageFormat.Png, 100);
        Directory.CreateDirectory(folder);
        using var file = CreateFile(CleanName(title));
        file.Write(data.Span[..HeadLength]);
        file.Write(MakeNote("Description", description));
        file.Write(data.Span[HeadLength..]);
        return file.Name;
    }

    /// <summary>Pictures that are there already stay.</summary>
    private FileStream CreateFile(string name)
    {
        for (var number = 1; ; number++)
        {
            var path = Path.Combine(folder, number == 1 ? $"{name}.png" : $"{name} ({number}).png");
            if (!File.Exists(path)) return new(path, FileMode.CreateNew);
        }
    }

    // Whatever some system would refuse goes everywhere, since pictures travel.
    private static string CleanName(string title)
    {
        var name = string.Concat(title.Select(static letter => char.IsControl(letter) || "<>:\"/\\|?*".Contains(letter) ? ' ' : letter)).Trim(' ', '.');
        if (name.Length > LongestName) name = name[..LongestName].TrimEnd();
        return name.Length > 0 ? name : "Picture";
    }

    /// <summary>A chunk of text, as the format has it: length, type, what it says, checksum.</summary>
    private static byte[] MakeNote(string key, string text)
    {
        byte[] body = [.. "iTXt"u8, .. Encoding.ASCII.GetBytes(key), 0, 0, 0, 0, 0, .. Encoding.UTF8.GetBytes(text)];
        var chunk = new byte[body.Length + 8];
        BinaryPrimitives.WriteInt32BigEndian(chunk, body.Length - 4);
        body.CopyTo(chunk, 4);
        BinaryPrimitives.WriteUInt32BigEndian(chunk.AsSpan(body.Length + 4), Sum(body));
        return chunk;
    }

    private static uint Sum(ReadOnlySpan<byte> bytes)
    {
        var sum = uint.MaxValue;
        foreach (var one in bytes)
        {
            sum ^= one;
            for (var bit = 0; bit < 8; bit++) sum = (sum & 1) == 0 ? sum >> 1 : sum >> 1 ^ 0xEDB88320;
        }
        return ~sum;
    }

    /// <summary>Does the same while the game goes on.</summary>
    public static class Threaded
    {
        public static void SavePicture(byte[] picture, string title, string description) => new Thread(() =>
        {
            try
            {
                PictureSaver.SavePicture(picture, title, description);
            }
            catch (Exception exception)
            {
                Log.Exception(exception, "[PictureSaver] A picture could not be saved");
            }
        }) { IsBackground = true, Name = "Picture" }.Start();
    }
}
