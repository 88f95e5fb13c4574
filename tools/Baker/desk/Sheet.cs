/*
 * Lays out the chosen pictures in rows on one PNG, with each name under its picture. Draw has
 * every picture read and sized by Measure and lets Rows split the list into ranges, because the
 * surface can only be made once its final size is known. The drawing loop then walks the same list
 * by those ranges, so the order of the cells must not change in between. Strip borrows the scale
 * and the colours from here.
 */
using System.Globalization;
using System.Xml.Linq;
using Engine;
using SkiaSharp;

/// <summary>Draws any pictures side by side, with their names.</summary>
static class Sheet
{
    /// <summary>
    /// Width is where a row breaks, not the size of the result: the sheet shrinks to its widest
    /// row, and grows past this for a single picture that is wider.
    /// </summary>
    const float Width = 1600,
        Gap = 16,
        LetterSize = 15;

    /// <summary>What a floor looks like in the usual light.</summary>
    public static readonly SKColor Floor = SKColor.Parse("#35315a");

    /// <summary>The colour of what is written on it.</summary>
    public static readonly SKColor Text = SKColor.Parse("#fff6e0");

    /// <summary>The colours of a sheet of silhouettes.</summary>
    static readonly SKColor _paper = SKColor.Parse("#ded9f0"),
        _ink = SKColor.Parse(Check.Ink);

    /// <summary>How large things are drawn: a cell is as wide as --cell says.</summary>
    public static float ScaleOf(Options options) =>
        options.Value("--cell") is { } cell
            ? float.Parse(cell, CultureInfo.InvariantCulture) / Picture.UnitsPerCell
            : 1;

    public static int Draw(string[] args)
    {
        var options = new Options(args, ["--silhouette"], "-o", "--cell");
        ArtFolder art = ArtFolder.Find();
        bool silhouette = options.Has("--silhouette");
        float scale = ScaleOf(options);
        using SKTypeface face = SKTypeface.FromFile(Path.Combine(art.Folder, "..", "fonts", "text.ttf"));
        using var font = new SKFont(face, LetterSize);

        // The font has to exist by now, as a long name can make a cell wider than its picture.
        List<Cell> cells = art.Select(options.Words).ConvertAll(picture => Measure(picture, silhouette, scale, font));
        List<(int First, int Count, float Height)> rows = Rows([
            .. cells.Select(cell => new SKSize(cell.Width, cell.Box.Height * scale)),
        ]);
        // The same sum as in Rows: cells of 100 and 200 give 16 + 116 + 216 = 348.
        float widest = rows.Max(row => Gap + cells.Skip(row.First).Take(row.Count).Sum(c => c.Width + Gap));
        // This must match how y moves in the loop below. One row of height 100 takes 16 + 100 + 15
        // + 32 = 163.
        float total = Gap + rows.Sum(row => row.Height + LetterSize + 2 * Gap);
        using SKSurface surface = SKSurface.Create(new SKImageInfo((int)widest, (int)total));
        SKCanvas canvas = surface.Canvas;
        canvas.Clear(silhouette ? _paper : Floor);
        // SrcIn keeps how opaque each pixel is and replaces its colour with the ink.
        using var ink = new SKPaint { ColorFilter = SKColorFilter.CreateBlendMode(_ink, SKBlendMode.SrcIn) };
        using var letters = new SKPaint { IsAntialias = true, Color = silhouette ? _ink : Text };
        float y = Gap;
        foreach ((int first, int count, float height) in rows)
        {
            float x = Gap;
            // Moving down first makes y the line on which the row stands; the names hang below it.
            y += height;
            foreach (
                (SourcePicture picture, XDocument drawing, SKRect box, float width) in cells.Skip(first).Take(count)
            )
            {
                canvas.Save();
                // The shift comes before the scaling, so the box is scaled by hand here. A picture
                // 40 wide in a cell of 100 starts 30 further right.
                canvas.Translate(x + (width - box.Width * scale) / 2 - box.Left * scale, y - box.Bottom * scale);
                canvas.Scale(scale);
                canvas.Draw(drawing, silhouette ? ink : null);
                canvas.Restore();
                canvas.DrawText(picture.Name, x + width / 2, y + LetterSize + 2, SKTextAlign.Center, font, letters);
                x += width + Gap;
            }
            y += LetterSize + 2 * Gap;
        }
        SvgDrawing.SavePng(surface, options.Value("-o") ?? "sheet.png");
        return 0;
    }

    static Cell Measure(SourcePicture picture, bool silhouette, float scale, SKFont font)
    {
        XDocument drawing = picture.Read();
        // The ink would colour the shadow too and blur the outline.
        if (silhouette)
            drawing.Descendants().FirstOrDefault(e => e.Id() == "shadow")?.Remove();
        SKRect box = SvgDrawing.ViewBox(drawing);
        // Names are drawn unscaled, so only the box is multiplied.
        return new(picture, drawing, box, Math.Max(box.Width * scale, font.MeasureText(picture.Name)));
    }

    /// <summary>
    /// The rows. Each is as high as its highest picture, and all stand on one line, as they would on a floor.
    /// </summary>
    static List<(int First, int Count, float Height)> Rows(IReadOnlyList<SKSize> cells)
    {
        var rows = new List<(int First, int Count, float Height)>();
        for (int first = 0; first < cells.Count; )
        {
            int count = 0;
            float width = Gap,
                height = 0;
            // The first picture of a row is taken however wide it is, or count would stay 0 and
            // the outer loop would not end. Widths of 700, 800 and 300 reach 732, 1548 and 1864,
            // so the third starts a new row.
            while (first + count < cells.Count && (count == 0 || width + cells[first + count].Width + Gap <= Width))
            {
                width += cells[first + count].Width + Gap;
                height = Math.Max(height, cells[first + count].Height);
                count++;
            }
            rows.Add((first, count, height));
            first += count;
        }
        return rows;
    }

    /// <param name="Width">Wide enough for the picture and its name.</param>
    sealed record Cell(SourcePicture Picture, XDocument Drawing, SKRect Box, float Width);
}
