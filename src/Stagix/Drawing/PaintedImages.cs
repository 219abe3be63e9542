using SkiaSharp;

namespace Stagix;

/// <summary>An image in a cache, which can be painted again after it was evicted.</summary>
internal abstract class PaintedImage
{
    private readonly SKImage _image;

    protected PaintedImage(SKImage image)
    {
        _image = image;
        Bytes = (long)image.Width * image.Height * 4;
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
/// Decides which painted images stay in memory: those on the screen, and the most recently used of all others, up to a
/// limit that depends on the window's size. Screens between which a player goes back and forth therefore appear at once.
/// </summary>
internal static class PaintedImages
{
    /// <summary>The size of the caches, counted in pictures as large as the window. A screen takes from two to eight.</summary>
    private const int CapacityInWindows = 20;

    /// <summary>Code that has requested an image draws it within this number of frames.</summary>
    private const int SafeFrames = 300;

    private static readonly LinkedList<PaintedImage> ByUse = new();
    private static long _limit = long.MaxValue;
    private static long _evictedBytes;
    private static int _frame;

    public static long Bytes { get; private set; }

    public static void BeginFrame(Viewport view)
    {
        _frame++;
        _limit = (long)view.PixelWidth * view.PixelHeight * 4 * CapacityInWindows;
        while (Bytes > _limit && ByUse.First!.Value is var oldest && _frame - oldest.LastFrame > SafeFrames)
        {
            ByUse.RemoveFirst();
            Bytes -= oldest.Bytes;
            _evictedBytes += oldest.Bytes;
            oldest.Evict();
        }
        // Repeatedly resizing the window evicts the images of all its former sizes. That much memory is returned to the system.
        if (Bytes > _limit || _evictedBytes < _limit) return;
        _evictedBytes = 0;
        Task.Run(LookAhead.ReturnMemory);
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
