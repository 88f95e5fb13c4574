using System.Globalization;
using System.Security.Cryptography;
using System.Text;
using System.Xml.Linq;
using Engine;
using SkiaSharp;

/// <summary>
/// Makes pixels of a drawing. Shapes that follow each other without another part between them become one piece.
/// </summary>
static class Cutter
{
    /// <summary>
    /// Raise it when the same drawing gives other pixels or parts than before, or old ones are taken from the cache.
    /// </summary>
    const int Version = 2;

    /// <summary>
    /// In a window 1080 wide a cell of 128 units has at most 136 pixels. Icons are shown larger than drawn, and the few
    /// that are half as large again may be stretched a little.
    /// </summary>
    public static float PixelsPerUnit(SourcePicture picture) => picture.Name.StartsWith("icons/") ? 1.25f : 1;

    /// <summary>Pictures with the same key give the same pixels.</summary>
    public static string KeyOf(SourcePicture picture)
    {
        string text = string.Create(
            CultureInfo.InvariantCulture,
            $"{Version} {PixelsPerUnit(picture)} {picture.Source}"
        );
        return Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(text)))[..32];
    }

    public static CutPicture Cut(SourcePicture picture)
    {
        XDocument drawing = picture.Read();
        SKRect box = SvgDrawing.ViewBox(drawing);
        // Hidden faces are shown in turn. Everything else that is hidden belongs to a variant of the picture.
        drawing
            .Descendants()
            .Where(e => (string?)e.Attribute("display") == "none" && e.Id()?.StartsWith("face-") != true)
            .Remove();
        DrawnPart[] parts = [.. DrawnPart.AllOf(drawing)];
        float scale = PixelsPerUnit(picture);
        string build = DrawnPart.BuildOf(drawing) ?? "";
        // The whole picture isn't trimmed: floors must meet, and slices are counted from the edge.
        CutPiece? whole = build == "" ? Draw(drawing, box, scale, part: -1, trim: false) : null;
        var pieces = new List<CutPiece>();
        var area = new PictureBox(box.Left, box.Top, box.Width, box.Height);
        // A thing that only stands on its shadow never moves in parts.
        if (parts.All(part => part.Id == "shadow"))
            return new CutPicture(area, whole, "", [], []);

        XElement[] shapes =
        [
            .. drawing.Descendants().Where(e => e.IsShape() && !e.IsDefinition() && e.Id()?.EndsWith("-pivot") != true),
        ];
        int first = 0;
        while (first < shapes.Length)
        {
            XElement? part = PartOf(shapes[first]);
            int next = first + 1;
            while (next < shapes.Length && PartOf(shapes[next]) == part)
                next++;
            if (Draw(Only(drawing, shapes, first, next), box, scale, NumberOf(part), trim: true) is { } piece)
                pieces.Add(piece);
            first = next;
        }
        FigurePart[] named =
        [
            .. parts.Select(part => new FigurePart(part.Id, NumberOf(PartOf(part.Group)), part.PivotX, part.PivotY)),
        ];
        return new CutPicture(area, whole, build, named, [.. pieces]);

        int NumberOf(XElement? group) => Array.FindIndex(parts, part => part.Group == group);
    }

    static XElement? PartOf(XElement element) => element.Ancestors().FirstOrDefault(e => e.IsPart());

    static XDocument Only(XDocument drawing, XElement[] shapes, int first, int next)
    {
        // A copy has its elements in the same order, so places tell which shape is which.
        var copy = new XDocument(drawing);
        XElement[] all = [.. drawing.Descendants()],
            copies = [.. copy.Descendants()];
        HashSet<XElement> away = [.. shapes[..first], .. shapes[next..]];
        for (int i = 0; i < all.Length; i++)
            if (away.Contains(all[i]))
                copies[i].Remove();
            else if (all[i].IsPart())
                copies[i].SetAttributeValue("display", null);
        return copy;
    }

    static CutPiece? Draw(XDocument drawing, SKRect box, float scale, int part, bool trim)
    {
        var whole = new SKImageInfo(
            (int)MathF.Ceiling(box.Width * scale),
            (int)MathF.Ceiling(box.Height * scale),
            SKColorType.Rgba8888,
            SKAlphaType.Premul
        );
        using var bitmap = new SKBitmap(whole);
        using (var canvas = new SKCanvas(bitmap))
        {
            canvas.Clear();
            canvas.Scale(scale);
            canvas.Translate(-box.Left, -box.Top);
            canvas.Draw(drawing);
        }
        ReadOnlySpan<byte> pixels = bitmap.GetPixelSpan();
        (int left, int top, int right, int bottom) = trim
            ? Seen(pixels, whole.Width, whole.Height)
            : (0, 0, whole.Width, whole.Height);
        if (right <= left)
            return null;
        var cut = new byte[(right - left) * (bottom - top) * 4];
        for (int y = top; y < bottom; y++)
            pixels
                .Slice((y * whole.Width + left) * 4, (right - left) * 4)
                .CopyTo(cut.AsSpan((y - top) * (right - left) * 4));
        return new CutPiece(
            part,
            left + (int)MathF.Round(box.Left * scale),
            top + (int)MathF.Round(box.Top * scale),
            right - left,
            bottom - top,
            cut
        );
    }

    static (int Left, int Top, int Right, int Bottom) Seen(ReadOnlySpan<byte> pixels, int width, int height)
    {
        int left = width;
        int top = height;
        int right = 0;
        int bottom = 0;
        for (int y = 0; y < height; y++)
        for (int x = 0; x < width; x++)
            if (pixels[(y * width + x) * 4 + 3] > 0)
            {
                left = Math.Min(left, x);
                top = Math.Min(top, y);
                right = Math.Max(right, x + 1);
                bottom = y + 1;
            }
        return (left, top, right, bottom);
    }
}
