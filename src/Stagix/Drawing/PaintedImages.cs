using SkiaSharp;

namespace Stagix;

/// <summary>An image in a cache. After being evicted, it can be painted again.</summary>
internal abstract class PaintedImage
{
    private readonly SKImage _image;

    protected PaintedImage(SKImage image)
    {
        _image = image;
        Bytes = (long)image.Width * image.Height * PaintedImages.BytesPerPixel;
        ListNode = new(this);
    }

    public long Bytes { get; }
    public int LastFrame { get; set; }
    public LinkedListNode<PaintedImage> ListNode { get; }

    public void Evict()
    {
        LeaveCache();
        _image.Dispose();
    }

    protected abstract void LeaveCache();
}

/// <summary>
/// Decides which painted images stay in memory: those on the screen, and the most recently used others, up to a limit that depends on the window's size. That
/// way, a screen that the player returns to appears immediately.
/// </summary>
internal static class PaintedImages
{
    /// <summary>
    /// The size limit of the caches, as a multiple of the window's size. The images of one screen take up two to eight times the window's size.
    /// </summary>
    private const int CapacityInWindows = 20;

    public const int BytesPerPixel = 4;

    /// <summary>The minimum number of frames that an unused image is kept, because code that has requested it may draw it later.</summary>
    private const int SafeFrames = 300;

    private static readonly LinkedList<PaintedImage> ByUse = new();
    private static long _evictedBytes;
    private static int _frame;

    public static long Bytes { get; private set; }

    public static void BeginFrame(Viewport view)
    {
        _frame++;
        var maxBytes = (long)view.PixelWidth * view.PixelHeight * BytesPerPixel * CapacityInWindows;
        while (Bytes > maxBytes)
        {
            var oldest = ByUse.First!.Value;
            if (_frame - oldest.LastFrame <= SafeFrames) return;
            ByUse.RemoveFirst();
            Bytes -= oldest.Bytes;
            _evictedBytes += oldest.Bytes;
            oldest.Evict();
        }
        // Evicted images can add up, for example while the window is resized repeatedly. Return their memory to the system.
        if (_evictedBytes < maxBytes) return;
        _evictedBytes = 0;
        Task.Run(FreedMemory.ReturnToSystem);
    }

    public static void Keep(PaintedImage image)
    {
        image.LastFrame = _frame;
        ByUse.AddLast(image.ListNode);
        Bytes += image.Bytes;
    }

    public static void Use(PaintedImage image)
    {
        image.LastFrame = _frame;
        ByUse.Remove(image.ListNode);
        ByUse.AddLast(image.ListNode);
    }
}
