using SkiaSharp;

namespace Engine;

/// <summary>Pictures that reach the game as files while it plays, such as one that a server sends.</summary>
public sealed class ReceivedPictures(ISurface surface)
{
    const int CellPixels = 128,
        Cells = ISurface.PageSize / CellPixels;

    // What lies beside it would show at its edge when it is drawn larger.
    const int Border = 1;

    /// <summary>With their borders four of the largest fill the page.</summary>
    const int MostPixels = ISurface.PageSize / 2 - 2 * Border;

    readonly Picture?[,] _cells = new Picture?[Cells, Cells];

    /// <summary>
    /// From a PNG, JPEG or WebP file. A large one is made smaller. Null when the bytes are no picture, or when there is
    /// no room left: show something else then.
    /// </summary>
    /// <param name="mostReadPixels">A wider or higher one isn't even looked at.</param>
    public async Task<Picture?> Add(string name, ReadOnlyMemory<byte> file, int mostReadPixels)
    {
        // Unpacking a large file takes so long that the game would stutter.
        using SKBitmap? drawn = await SideWork.Run(() => Read(file, mostReadPixels));
        if (drawn is null)
        {
            Log.Warning($"[pictures] {name} can't be read");
            return null;
        }
        int across = CellsFor(drawn.Width),
            down = CellsFor(drawn.Height);
        if (FindRoom(across, down) is not var (column, row))
        {
            Log.Warning($"[pictures] there is no room for {name}");
            return null;
        }
        int left = column * CellPixels,
            top = row * CellPixels,
            width = drawn.Width - 2 * Border,
            height = drawn.Height - 2 * Border;
        surface.SetPixels(ISurface.ReceivedPage, left, top, drawn.Width, drawn.Height, drawn.GetPixelSpan());
        var piece = new PagePiece(
            ISurface.ReceivedPage,
            (ushort)(left + Border),
            (ushort)(top + Border),
            (ushort)(left + Border + width),
            (ushort)(top + Border + height),
            0,
            0,
            width,
            height
        );
        var picture = new Picture(name, new(0, 0, width, height), piece, slices: null, figure: null);
        for (int i = 0; i < across * down; i++)
            _cells[row + i / across, column + i % across] = picture;
        return picture;
    }

    /// <summary>Frees the place of a picture that nobody shows any more.</summary>
    public void Remove(Picture picture)
    {
        for (int i = 0; i < _cells.Length; i++)
            if (_cells[i / Cells, i % Cells] == picture)
                _cells[i / Cells, i % Cells] = null;
    }

    static int CellsFor(int pixels) => (pixels + CellPixels - 1) / CellPixels;

    (int Column, int Row)? FindRoom(int across, int down)
    {
        for (int row = 0; row + down <= Cells; row++)
        for (int column = 0; column + across <= Cells; column++)
            if (IsFree(column, row, across, down))
                return (column, row);
        return null;
    }

    bool IsFree(int column, int row, int across, int down)
    {
        for (int i = 0; i < across * down; i++)
            if (_cells[row + i / across, column + i % across] is not null)
                return false;
        return true;
    }

    /// <summary>
    /// With a clear border. The size is looked at first: a small file can hold a picture that fills the memory.
    /// </summary>
    static SKBitmap? Read(ReadOnlyMemory<byte> file, int mostReadPixels)
    {
        using SKData data = SKData.CreateCopy(file.Span);
        using SKCodec? codec = SKCodec.Create(data);
        if (codec is null || codec.Info.Width > mostReadPixels || codec.Info.Height > mostReadPixels)
            return null;
        var whole = new SKImageInfo(codec.Info.Width, codec.Info.Height, SKColorType.Rgba8888, SKAlphaType.Premul);
        using var read = new SKBitmap(whole);
        if (codec.GetPixels(whole, read.GetPixels()) != SKCodecResult.Success)
            return null;

        float scale = Math.Min(1, MostPixels / (float)Math.Max(whole.Width, whole.Height));
        int width = Math.Max(1, (int)(whole.Width * scale)),
            height = Math.Max(1, (int)(whole.Height * scale));
        var drawn = new SKBitmap(width + 2 * Border, height + 2 * Border, whole.ColorType, whole.AlphaType);
        using var canvas = new SKCanvas(drawn);
        canvas.Clear();
        canvas.DrawBitmap(
            read,
            SKRect.Create(Border, Border, width, height),
            new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear)
        );
        canvas.Flush();
        return drawn;
    }
}
