using SkiaSharp;

namespace Engine;

/// <summary>
/// Draws each letter at its exact size when a text first needs it. When a page is full, the oldest of all pages is
/// emptied and filled next, so that letters which the present picture has placed already stay right.
/// </summary>
sealed class LetterSheet(ISurface surface)
{
    // Letters touch neither each other nor what lies beside their page, or each would show the edge of the next when it
    // is drawn larger.
    const int Gap = 1,
        Right = ISurface.LetterPageWidth - Gap,
        Bottom = ISurface.LetterPageHeight - Gap;

    readonly Dictionary<LetterKey, LetterSpot> _spots = [];
    int _x = Gap,
        _y = Gap,
        _rowHeight,
        _page;

    /// <summary>Changes when a page was emptied: texts must ask for their letters again.</summary>
    public int Edition { get; private set; }

    public LetterSpot Find(in LetterKey key)
    {
        if (!_spots.TryGetValue(key, out LetterSpot spot))
            _spots[key] = spot = Draw(key);
        return spot;
    }

    LetterSpot Draw(in LetterKey key)
    {
        using SKPath? shape = key.File.Shape(key.Glyph, key.QuarterPixels / 4f, key.IsBold);
        if (shape is null || shape.IsEmpty)
            return default;
        if (key.Breadth != LetterKey.Whole)
            shape.Transform(SKMatrix.CreateScale(key.Breadth / (float)LetterKey.Whole, 1));
        float stroke = key.QuarterStroke / 4f;
        int border = (int)MathF.Ceiling(stroke) + 1;
        SKRect box = shape.Bounds;
        int left = (int)MathF.Floor(box.Left) - border,
            top = (int)MathF.Floor(box.Top) - border;
        int width = Math.Min(Right - Gap, (int)MathF.Ceiling(box.Right) + border - left),
            height = Math.Min(Bottom - Gap, (int)MathF.Ceiling(box.Bottom) + border - top);
        MakeRoom(width, height);

        using var bitmap = new SKBitmap(width, height, SKColorType.Rgba8888, SKAlphaType.Premul);
        using var canvas = new SKCanvas(bitmap);
        using var paint = new SKPaint { IsAntialias = true, Color = SKColors.White };
        if (stroke > 0)
        {
            paint.Style = SKPaintStyle.StrokeAndFill;
            paint.StrokeJoin = SKStrokeJoin.Round;
            paint.StrokeWidth = stroke * 2;
        }
        canvas.Clear();
        canvas.Translate(-left, -top);
        canvas.DrawPath(shape, paint);
        canvas.Flush();
        byte page = (byte)(ISurface.FirstLetterPage + _page);
        surface.SetPixels(page, _x, _y, width, height, bitmap.GetPixelSpan());
        var spot = new LetterSpot(page, (ushort)_x, (ushort)_y, (ushort)width, (ushort)height, left, top);
        _x += width + Gap;
        _rowHeight = Math.Max(_rowHeight, height + Gap);
        return spot;
    }

    void MakeRoom(int width, int height)
    {
        if (_x + width > Right)
        {
            _x = Gap;
            _y += _rowHeight;
            _rowHeight = 0;
        }
        if (_y + height > Bottom)
            TurnPage();
        // What a game before this one has left there would show at the edges of the new letters.
        if (_y == Gap && _rowHeight == 0)
            surface.Empty(ISurface.FirstLetterPage + _page);
    }

    void TurnPage()
    {
        _x = Gap;
        _y = Gap;
        _rowHeight = 0;
        _page = (_page + 1) % ISurface.LetterPages;
        foreach ((LetterKey key, LetterSpot spot) in _spots)
            if (spot.Page == ISurface.FirstLetterPage + _page)
                _spots.Remove(key);
        Edition++;
    }
}

/// <summary>Lengths in quarters of a pixel: finer differences can't be seen.</summary>
readonly record struct LetterKey(
    FontFile File,
    ushort Glyph,
    ushort QuarterPixels,
    ushort QuarterStroke,
    bool IsBold,
    byte Breadth = LetterKey.Whole
)
{
    /// <summary>As wide as its font has it.</summary>
    public const byte Whole = 100;
}

/// <summary>Where a letter lies on the sheet, and in pixels from its place on the base line.</summary>
readonly record struct LetterSpot(byte Page, ushort X, ushort Y, ushort Width, ushort Height, int Left, int Top);
