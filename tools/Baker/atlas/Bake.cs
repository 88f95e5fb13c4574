using System.Diagnostics;
using Engine;

/// <summary>
/// Packs all pictures onto pages, and writes the book by which the game finds them. Pictures that haven't changed are
/// taken from the cache of the last time.
/// </summary>
static class Bake
{
    // The edge of each piece is repeated around it, or it would mix with its neighbour's when it is shown between two
    // pixels.
    const int Border = 1;

    public static int Run(string[] args)
    {
        var time = Stopwatch.StartNew();
        ArtFolder art = ArtFolder.Find();
        string folder = Path.GetFullPath(
            new Options(args, [], "--out").Value("--out") ?? Path.Combine(art.Folder, "..", "..", "artifacts", "baked")
        );
        Directory.CreateDirectory(folder);
        using FileStream alone = SharedFiles.WaitForOthers(Path.Combine(folder, "baking"));
        (CutPicture[] cut, int drawn) = Cut(art.Pictures, Path.Combine(folder, "cache"));

        var pages = new List<Skyline>();
        var places = new Dictionary<CutPiece, PixelPiece>(ReferenceEqualityComparer.Instance);
        foreach (
            CutPiece piece in cut.SelectMany(Pieces)
                .OrderByDescending(piece => piece.Height)
                .ThenByDescending(piece => piece.Width)
        )
            places.Add(piece, Place(piece, pages));

        Picture[] pictures = [.. art.Pictures.Zip(cut, (source, picture) => Find(art, source, picture, places))];
        SharedFiles.Put(Path.Combine(folder, PicturePixels.FileName), file =>
            PicturePixels.Write(file, [.. places.Select(placed => (placed.Value, WithBorder(placed.Key)))])
        );
        IconBake.Run(art, folder);
        // The book comes last, because its time tells the build that all is done.
        SharedFiles.Put(Path.Combine(folder, PictureBook.FileName), book => PictureBook.Write(book, pictures));
        Console.WriteLine(
            $"Pictures: {cut.Length}, {drawn} of them drawn anew, on {pages.Count} pages in "
                + $"{time.ElapsedMilliseconds} ms"
        );
        return 0;
    }

    /// <summary>The picture as the game finds it on its pages.</summary>
    static Picture Find(
        ArtFolder art,
        SourcePicture source,
        CutPicture picture,
        IReadOnlyDictionary<CutPiece, PixelPiece> places
    )
    {
        if (picture.Build != "" && !art.Builds.ContainsKey(picture.Build))
            throw new FormatException($"{source.File}: there are no clips for the build \"{picture.Build}\".");
        FigureDrawing? figure =
            picture.Pieces.Length == 0
                ? null
                : new FigureDrawing(
                    picture.Build,
                    art.Builds.GetValueOrDefault(picture.Build),
                    picture.Parts,
                    [.. picture.Pieces.Select(piece => new FigurePiece(piece.Part, OnPage(piece)))]
                );
        return new Picture(
            source.Name,
            picture.Box,
            picture.Whole is { } whole ? OnPage(whole) : null,
            SlicesOf(art.NameOf(source.File), art.Slices),
            figure
        );

        PagePiece OnPage(CutPiece piece)
        {
            float scale = Cutter.PixelsPerUnit(source);
            (byte page, ushort x, ushort y, _, _) = places[piece];
            return new PagePiece(
                page,
                (ushort)(x + Border),
                (ushort)(y + Border),
                (ushort)(x + Border + piece.Width),
                (ushort)(y + Border + piece.Height),
                piece.X / scale,
                piece.Y / scale,
                piece.Width / scale,
                piece.Height / scale
            );
        }
    }

    /// <summary>Variants are cut like what they vary: "slot-epic" like "slot".</summary>
    static Slices? SlicesOf(string name, Dictionary<string, Slices> all)
    {
        for (string key = name; ; key = key[..key.LastIndexOf('-')])
            if (all.TryGetValue(key, out Slices slices))
                return slices;
            else if (!key.Contains('-'))
                return null;
    }

    static (CutPicture[] Cut, int Drawn) Cut(IReadOnlyList<SourcePicture> pictures, string cache)
    {
        Directory.CreateDirectory(cache);
        var cut = new CutPicture[pictures.Count];
        var files = new string[cut.Length];
        int drawn = 0;
        Parallel.For(0, cut.Length, i =>
        {
            files[i] = Path.Combine(cache, Cutter.KeyOf(pictures[i]));
            if (File.Exists(files[i]))
            {
                cut[i] = CutPicture.Read(files[i]);
                return;
            }
            try
            {
                cut[i] = Cutter.Cut(pictures[i]);
            }
            catch (Exception e)
            {
                throw new FormatException(ArtMistakes.Tell(pictures[i].File, e), e);
            }
            cut[i].Write(files[i]);
            Interlocked.Increment(ref drawn);
        });
        foreach (string old in Directory.EnumerateFiles(cache).Except(files))
            File.Delete(old);
        return (cut, drawn);
    }

    static IEnumerable<CutPiece> Pieces(CutPicture picture) =>
        picture.Whole is { } whole ? picture.Pieces.Prepend(whole) : picture.Pieces;

    static PixelPiece Place(CutPiece piece, List<Skyline> pages)
    {
        int width = piece.Width + 2 * Border,
            height = piece.Height + 2 * Border;
        if (Math.Max(width, height) > ISurface.PageSize)
            throw new FormatException($"A piece of {width} x {height} is larger than a page.");
        for (int page = 0; ; page++)
        {
            if (page == ISurface.FirstFilledPage)
                throw new FormatException("There are more pictures than pages for them.");
            if (page == pages.Count)
                pages.Add(new(ISurface.PageSize));
            if (pages[page].Place(InCells(width), InCells(height)) is var (x, y))
                return new((byte)page, (ushort)x, (ushort)y, (ushort)width, (ushort)height);
        }

        static int InCells(int pixels) => (pixels + PicturePixels.Cell - 1) / PicturePixels.Cell * PicturePixels.Cell;
    }

    static byte[] WithBorder(CutPiece piece)
    {
        int width = piece.Width + 2 * Border;
        var pixels = new byte[width * (piece.Height + 2 * Border) * 4];
        for (int row = 0; row < piece.Height + 2 * Border; row++)
        {
            ReadOnlySpan<byte> from = piece.Pixels.AsSpan(
                Math.Clamp(row - Border, 0, piece.Height - 1) * piece.Width * 4,
                piece.Width * 4
            );
            Span<byte> to = pixels.AsSpan(row * width * 4, width * 4);
            from[..4].CopyTo(to);
            from.CopyTo(to[4..]);
            from[^4..].CopyTo(to[^4..]);
        }
        return pixels;
    }
}
