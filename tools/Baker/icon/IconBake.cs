/*
 * Renders one drawing as PNGs of several sizes and packs them into a plain picture, an ICO and an
 * ICNS file. Run reads the drawing once, and Png draws it afresh for each size instead of
 * shrinking a larger picture. ForWindows and ForMac only put heads around the finished bytes,
 * since both formats state lengths ahead of the data.
 */
using System.Buffers.Binary;
using System.Xml.Linq;
using SkiaSharp;

/// <summary>
/// Makes the game's icon as each system wants it: a picture for the window, one file for Windows and one for a Mac.
/// </summary>
static class IconBake
{
    const string Drawing = "title/icon";
    const int WindowSize = 256;

    public static void Run(ArtFolder art, string folder)
    {
        // Select throws when nothing fits, so there is a first picture to take.
        XDocument drawing = art.Select([Drawing])[0].Read();
        SharedFiles.Put(Path.Combine(folder, "icon.png"), file => file.Write(Png(drawing, WindowSize)));
        SharedFiles.Put(Path.Combine(folder, "icon.ico"), file =>
            file.Write(ForWindows([.. new[] { 16, 24, 32, 48, 64, 256 }.Select(size => (size, Png(drawing, size)))]))
        );
        // A Mac knows each size by a word of its own.
        SharedFiles.Put(Path.Combine(folder, "icon.icns"), file =>
            file.Write(
                ForMac([
                    .. new (string Name, int Size)[]
                    {
                        ("ic11", 32),
                        ("ic12", 64),
                        ("ic07", 128),
                        ("ic08", 256),
                        ("ic09", 512),
                        ("ic10", 1024),
                    }.Select(kind => (kind.Name, Png(drawing, kind.Size))),
                ])
            )
        );
    }

    static byte[] Png(XDocument drawing, int size)
    {
        SKRect box = SvgDrawing.ViewBox(drawing);
        using SKSurface surface = SKSurface.Create(
            new SKImageInfo(size, size, SKColorType.Rgba8888, SKAlphaType.Premul)
        );
        // Points are shifted first and scaled second: the corner of the view box goes to 0, then a
        // box 32 wide is drawn 8 times as large for 256. Each side has its own factor, so a box
        // that is not square is stretched to fill the icon.
        surface.Canvas.Scale(size / box.Width, size / box.Height);
        surface.Canvas.Translate(-box.Left, -box.Top);
        surface.Canvas.Draw(drawing);
        using SKImage image = surface.Snapshot();
        using SKData png = image.Encode(SKEncodedImageFormat.Png, 100);
        return png.ToArray();
    }

    static byte[] ForWindows((int Size, byte[] Png)[] pictures)
    {
        const int HeadBytes = 6,
            EntryBytes = 16;
        var file = new MemoryStream();
        using var writer = new BinaryWriter(file);
        // Zero, the type 1 for icons, and the number of pictures, two bytes each. BinaryWriter
        // puts the low byte first, as this format wants.
        foreach (int head in new[] { 0, 1, pictures.Length })
            writer.Write((short)head);
        // Where the first picture starts, counted from the start of the file. Six pictures give 6
        // + 6 * 16 = 102; if the first has 500 bytes, the second starts at 602.
        int start = HeadBytes + pictures.Length * EntryBytes;
        foreach ((int size, byte[] png) in pictures)
        {
            // Each side has one byte, where 0 stands for 256. Then come no list of colours, one plane, and 32 bits a
            // pixel.
            writer.Write((byte)size);
            writer.Write((byte)size);
            writer.Write((short)0);
            writer.Write((short)1);
            writer.Write((short)32);
            writer.Write(png.Length);
            writer.Write(start);
            start += png.Length;
        }
        // The order must be that of the entries, which already hold the offsets.
        foreach ((_, byte[] png) in pictures)
            writer.Write(png);
        return file.ToArray();
    }

    static byte[] ForMac((string Kind, byte[] Png)[] pictures)
    {
        const int HeadBytes = 8;
        var file = new MemoryStream();
        // The length of the file counts its own head too, which Head adds. Pictures of 100 and 200
        // bytes sum to 108 + 208 = 316, and 324 is written.
        Head("icns", pictures.Sum(picture => HeadBytes + picture.Png.Length));
        foreach ((string kind, byte[] png) in pictures)
        {
            Head(kind, png.Length);
            file.Write(png);
        }
        return file.ToArray();

        // Starts the file and each picture alike. The word must be four ASCII letters, because the
        // length follows at byte 4, high byte first, unlike in the Windows file.
        void Head(string kind, int length)
        {
            Span<byte> head = stackalloc byte[HeadBytes];
            System.Text.Encoding.ASCII.GetBytes(kind, head);
            BinaryPrimitives.WriteInt32BigEndian(head[4..], HeadBytes + length);
            file.Write(head);
        }
    }
}
