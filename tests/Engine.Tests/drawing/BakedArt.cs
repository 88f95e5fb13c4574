/*
 * Paints sprite lists with SkiaSharp from the baked page pixels, so that tests can compare them
 * with other drawings. xUnit makes one instance for the whole test assembly and hands it to the
 * test classes that ask for it. Draw places each sprite and takes its pixels from a cached image,
 * which Read fills on first use. Difference renders two drawings through Shown and counts the
 * pixels that clearly disagree.
 */
using System.Collections.Concurrent;
using Engine;
using SkiaSharp;
using Xunit;

[assembly: AssemblyFixture(typeof(BakedArt))]

/// <summary>
/// The game's own pictures, as the build has baked them, and a screen that shows drawing lists without a graphics card.
/// </summary>
public sealed class BakedArt
{
    readonly PicturePixels _pixels;
    /// <summary>
    /// Images by piece number, kept for the whole run. Test classes may run in parallel, so the map
    /// must bear concurrent use; two racing calls may both read a piece, but only one image is
    /// stored.
    /// </summary>
    readonly ConcurrentDictionary<int, SKImage> _pieces = [];

    public BakedArt()
    {
        string folder = PictureBook.FindFolder();
        // Art can be used here because property initializers run before the constructor's body.
        Book = PictureBook.Load(folder, Path.Combine(Art.Folder, "clips"));
        _pixels = new(folder);
    }

    internal ArtFolder Art { get; } = ArtFolder.Find();
    public PictureBook Book { get; }

    public void Draw(SKCanvas canvas, ReadOnlySpan<SpriteRecord> sprites)
    {
        foreach (ref readonly SpriteRecord sprite in sprites)
        {
            (float width, float height) = (sprite.Right - sprite.Left, sprite.Bottom - sprite.Top);
            canvas.Save();
            // Maps the rectangle from (0, 0) to (width, height) onto the sprite, whose X and Y are
            // its centre and whose Right and Down vectors reach from there to the edges. With
            // width 100 and RightX 50 the scale is 1, and the left edge lands at X - 50.
            canvas.Concat(
                new SKMatrix(
                    sprite.RightX * 2 / width,
                    sprite.DownX * 2 / height,
                    sprite.X - sprite.RightX - sprite.DownX,
                    sprite.RightY * 2 / width,
                    sprite.DownY * 2 / height,
                    sprite.Y - sprite.RightY - sprite.DownY,
                    0,
                    0,
                    1
                )
            );
            // A mirrored sprite has Left and Right, or Top and Bottom, swapped, so the smaller of
            // each gives the corner to search by. A corner that lies in no piece throws at Value.
            int number = _pixels
                .Find(sprite.Page, Math.Min(sprite.Left, sprite.Right), Math.Min(sprite.Top, sprite.Bottom))
                .Value;
            PixelPiece piece = _pixels[number];
            // The image holds one piece, not the page, so page positions are shifted by the
            // piece's corner: Left 120 in a piece at 100 reads from 20.
            canvas.DrawImage(
                _pieces.GetOrAdd(number, Read),
                new SKRect(
                    sprite.Left - piece.X,
                    sprite.Top - piece.Y,
                    sprite.Right - piece.X,
                    sprite.Bottom - piece.Y
                ),
                new SKRect(0, 0, width, height),
                new SKSamplingOptions(SKFilterMode.Linear)
            );
            canvas.Restore();
        }
    }

    SKImage Read(int number)
    {
        PixelPiece piece = _pixels[number];
        var pixels = new byte[piece.Bytes];
        _pixels.Read(number, pixels);
        return SKImage.FromPixelCopy(
            new SKImageInfo(piece.Width, piece.Height, SKColorType.Rgba8888, SKAlphaType.Premul),
            pixels
        );
    }

    /// <summary>How many of a hundred seen pixels differ clearly.</summary>
    internal static double Difference(SKRect box, Action<SKCanvas> one, Action<SKCanvas> other)
    {
        using SKBitmap a = Shown(box, one),
            b = Shown(box, other);
        ReadOnlySpan<byte> left = a.GetPixelSpan(),
            right = b.GetPixelSpan();
        int seen = 0,
            different = 0;
        for (int i = 0; i < left.Length; i += 4)
        {
            // Pixels empty in both pictures don't count, else a wide empty margin would thin out
            // the result. If nothing at all is seen, the division gives NaN, which fails a "less
            // than" check.
            if (left[i + 3] == 0 && right[i + 3] == 0)
                continue;
            seen++;
            for (int part = 0; part < 4; part++)
                if (Math.Abs(left[i + part] - right[i + part]) > 64)
                {
                    different++;
                    break;
                }
        }
        return 100.0 * different / seen;
    }

    /// <summary>
    /// The caller owns the bitmap and must dispose of it. The shift brings the box's left top
    /// corner to pixel (0, 0).
    /// </summary>
    static SKBitmap Shown(SKRect box, Action<SKCanvas> draw)
    {
        var bitmap = new SKBitmap(
            new SKImageInfo((int)box.Width, (int)box.Height, SKColorType.Rgba8888, SKAlphaType.Premul)
        );
        using var canvas = new SKCanvas(bitmap);
        canvas.Clear();
        canvas.Translate(-(int)box.Left, -(int)box.Top);
        draw(canvas);
        return bitmap;
    }
}
