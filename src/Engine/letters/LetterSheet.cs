using SkiaSharp;

namespace Engine;

/// <summary>
/// Letters are drawn at their exact size when a text first needs them. The sheet has two halves: when one is full, the
/// other is emptied and filled, so that what the picture in the making has placed before stays right.
/// </summary>
sealed class LetterSheet(ISurface surface)
{
    const int Width = ISurface.LetterSheetSize, HalfHeight = ISurface.LetterSheetSize / 2;
    // Letters must not touch, or each would show the edge of the next when it is drawn larger.
    const int Gap = 1;

    readonly Dictionary<LetterKey, LetterSpot> _spots = [];
    int _x, _y, _rowHeight, _half;

    /// <summary>Changes when a half was emptied: texts must ask for their letters again.</summary>
    public int Edition { get; private set; }

    public LetterSpot Find(in LetterKey key)
    {
        if (!_spots.TryGetValue(key, out LetterSpot spot)) _spots[key] = spot = Draw(key);
        return spot;
    }

    LetterSpot Draw(in LetterKey key)
    {
        using SKPath? shape = key.File.Shape(key.Glyph, key.QuarterPixels / 4f, key.IsBold);
        if (shape is null || shape.IsEmpty) return default;
        float stroke = key.QuarterStroke / 4f, blur = key.QuarterBlur / 4f;
        int border = (int)MathF.Ceiling(stroke + blur * 2) + 1;
        SKRect box = shape.Bounds;
        int left = (int)MathF.Floor(box.Left) - border, top = (int)MathF.Floor(box.Top) - border;
        int width = Math.Min(Width, (int)MathF.Ceiling(box.Right) + border - left), height = Math.Min(HalfHeight, (int)MathF.Ceiling(box.Bottom) + border - top);
        MakeRoom(width, height);

        using var bitmap = new SKBitmap(new SKImageInfo(width, height, SKColorType.Alpha8, SKAlphaType.Premul), width);
        using var canvas = new SKCanvas(bitmap);
        using var paint = new SKPaint { IsAntialias = true };
        if (stroke > 0) (paint.Style, paint.StrokeJoin, paint.StrokeWidth) = (SKPaintStyle.StrokeAndFill, SKStrokeJoin.Round, stroke * 2);
        using SKMaskFilter? soft = blur > 0 ? SKMaskFilter.CreateBlur(SKBlurStyle.Normal, blur) : null;
        paint.MaskFilter = soft;
        canvas.Clear();
        canvas.Translate(-left, -top);
        canvas.DrawPath(shape, paint);
        canvas.Flush();
        int y = _half * HalfHeight + _y;
        surface.SetLetter(_x, y, width, height, bitmap.GetPixelSpan());
        var spot = new LetterSpot((ushort)_x, (ushort)y, (ushort)width, (ushort)height, left, top);
        _x += width + Gap;
        _rowHeight = Math.Max(_rowHeight, height + Gap);
        return spot;
    }

    void MakeRoom(int width, int height)
    {
        if (_x + width > Width) (_x, _y, _rowHeight) = (0, _y + _rowHeight, 0);
        if (_y + height <= HalfHeight) return;
        _spots.Clear();
        (_x, _y, _rowHeight, _half) = (0, 0, 0, 1 - _half);
        Edition++;
    }
}

/// <summary>Lengths in quarters of a pixel: finer differences can't be seen.</summary>
readonly record struct LetterKey(FontFile File, ushort Glyph, ushort QuarterPixels, ushort QuarterStroke, ushort QuarterBlur, bool IsBold);

/// <summary>Where a letter lies on the sheet, and in pixels from its place on the base line.</summary>
readonly record struct LetterSpot(ushort X, ushort Y, ushort Width, ushort Height, int Left, int Top);
