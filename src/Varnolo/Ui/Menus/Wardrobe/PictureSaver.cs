using SkiaSharp;

namespace Varnolo.Ui.Menus.Wardrobe;

/// <summary>Puts pictures among the user's own, as PNG files called after their titles.</summary>
/// <param name="folder">Where they go.</param>
public sealed class PictureSaver(string folder)
{
    private const int LongestName = 80;

    private static PictureSaver Own => new(Environment.GetFolderPath(Environment.SpecialFolder.MyPictures, Environment.SpecialFolderOption.Create));

    /// <summary>Answers where the picture is.</summary>
    /// <param name="picture">A file's content, in any usual format.</param>
    public static string SavePicture(byte[] picture, string title) => Own.Save(picture, title);

    public string Save(byte[] picture, string title)
    {
        using var image = SKImage.FromEncodedData(picture) ?? throw new InvalidDataException($"[PictureSaver] '{title}' is no picture");
        using var data = image.Encode(SKEncodedImageFormat.Png, 100);
        Directory.CreateDirectory(folder);
        using var file = CreateFile(CleanName(title));
        data.SaveTo(file);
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

    /// <summary>Does the same while the game goes on.</summary>
    public static class Threaded
    {
        public static void SavePicture(byte[] picture, string title) => new Thread(() =>
        {
            try
            {
                PictureSaver.SavePicture(picture, title);
            }
            catch (Exception exception)
            {
                Log.Exception(exception, "[PictureSaver] A picture could not be saved");
            }
        }) { IsBackground = true, Name = "Picture" }.Start();
    }
}
