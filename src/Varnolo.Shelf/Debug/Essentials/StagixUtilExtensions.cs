using System.Globalization;
using SkiaSharp;
using Stagix;

namespace Varnolo.Debug.Essentials;

internal static class StagixUtilExtensions
{
    private static readonly string[] Units = ["bytes", "KB", "MB", "GB", "TB"];

    extension(StagixUtil)
    {
        /// <summary>Logs an error if the object is null or has been destroyed.</summary>
        public static void ErrorIfNull(Stageobject? thing)
        {
            if (thing is not { IsDestroyed: false }) Log.Error("Null object");
        }

        /// <summary>
        /// Formats a number of bytes for displays in which the unit is a label of its own, such as "1.50" and "KB". Whole numbers have no decimals.
        /// </summary>
        public static void GetNiceStorageValue(ulong bytes, out string textValue, out string unitsSuffix)
        {
            var size = (double)bytes;
            var unit = 0;
            while (size >= 1024 && unit < Units.Length - 1)
            {
                size /= 1024;
                unit++;
            }
            textValue = size.ToString("F2", CultureInfo.InvariantCulture);
            if (textValue.EndsWith(".00", StringComparison.Ordinal)) textValue = size.ToString("F0", CultureInfo.InvariantCulture);
            unitsSuffix = Units[unit];
        }

        /// <summary>Returns a scaled copy of an image.</summary>
        public static SKImage ResizeTexture(SKImage image, int targetWidth, int targetHeight)
        {
            using var surface = SKSurface.Create(new SKImageInfo(targetWidth, targetHeight));
            surface.Canvas.DrawImage(image, new SKRect(0, 0, targetWidth, targetHeight), new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
            return surface.Snapshot();
        }
    }
}
