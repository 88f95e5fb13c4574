using Engine;
using Xunit;

public sealed class PictureLayersTests : IDisposable
{
    const int Pieces = 90,
        Side = 480,
        Letters = ISurface.FirstLetterPage;

    readonly TestFolder _folder = new();

    public void Dispose() => _folder.Dispose();

    /// <summary>
    /// A long walk past more pictures than there is room for, with some that are always in sight and letters that are
    /// written on the way.
    /// </summary>
    [Fact]
    public void Whatever_is_shown_lies_where_the_card_is_told_and_memory_stays_small()
    {
        // A new page of letters comes every 20 pictures, and its letter 5 pictures later.
        const int PicturesPerPage = 20,
            LetterComesAfter = 5,
            LetterColour = 200;
        // Each is seen for longer than anything is kept.
        const int TimesSeen = 700;
        using PicturePixels pixels = Write(Pieces, static i =>
        {
            (byte page, ushort x, ushort y) = PlaceOf(i);
            return (new(page, x, y, Side, Side), Pixels(i + 1));
        });
        var card = new Card();
        var layers = new PictureLayers(pixels, card);
        var sprites = new SpriteList();
        var colours = new List<int>();
        for (int picture = 0; picture < 3 * PicturesPerPage; picture++)
        {
            int newest = picture / PicturesPerPage;
            if (picture % PicturesPerPage == LetterComesAfter)
                layers.Put(Letters + newest, 9, 9, Side, Side, Pixels(LetterColour + newest));
            sprites.Clear();
            colours.Clear();
            foreach (int piece in (int[])[0, 1, 17, .. Enumerable.Range(picture, 8)])
                AddPiece(piece);
            int pagesWritten = (picture + PicturesPerPage - LetterComesAfter) / PicturesPerPage;
            for (int page = 0; page < pagesWritten; page++)
                AddLetter(page);
            for (int times = 0; times < TimesSeen; times++)
                layers.Bring(new(), sprites);
            var pointed = new SpriteRecord[sprites.Sprites.Length];
            layers.Point(sprites.Sprites, pointed);
            Assert.Equal(colours, pointed.Select(sprite => card.At(sprite.Page, sprite.Right, sprite.Top)));
        }
        Assert.InRange(card.Count, 4, 5);

        // Only the last pixel of each, and mirrored.
        void AddPiece(int piece)
        {
            (byte page, ushort x, ushort y) = PlaceOf(piece);
            sprites.Add(Sprite(page, x + Side - 1, y + Side - 1));
            colours.Add(piece + 1);
        }

        // Its first pixel, and the one before, where no letter was put.
        void AddLetter(int page)
        {
            sprites.Add(Sprite(Letters + page, 9, 9));
            colours.Add(LetterColour + page);
            sprites.Add(Sprite(Letters + page, 8, 8));
            colours.Add(0);
        }
    }

    /// <summary>Two of the pictures fill less than half of a layer, and a third has no room there.</summary>
    [Fact]
    public void Pictures_that_dont_fit_beside_each_other_get_layers_of_their_own()
    {
        const int Width = 900,
            Height = 1100,
            Count = 5;
        using PicturePixels pixels = Write(Count, static i =>
            (new((byte)i, 0, 0, Width, Height), new byte[Width * Height * 4])
        );
        var card = new Card();
        var sprites = new SpriteList();
        for (int i = 0; i < Count; i++)
            sprites.Add(Sprite(i, 9, 9));
        new PictureLayers(pixels, card).Bring(new(), sprites);
        Assert.Equal(3, card.Count);
    }

    PicturePixels Write(int count, Func<int, (PixelPiece, byte[])> make)
    {
        using (FileStream file = File.Create(_folder[PicturePixels.FileName]))
            PicturePixels.Write(file, [.. Enumerable.Range(0, count).Select(make)]);
        return new(_folder.FullPath);
    }

    /// <summary>Sixteen pieces fill a page.</summary>
    static (byte Page, ushort X, ushort Y) PlaceOf(int piece) =>
        ((byte)(piece / 16), (ushort)(piece % 4 * 512), (ushort)(piece / 4 % 4 * 512));

    static byte[] Pixels(int colour)
    {
        var pixels = new byte[Side * Side * 4];
        Array.Fill(pixels, (byte)colour);
        return pixels;
    }

    static SpriteRecord Sprite(int page, int x, int y) =>
        SpriteRecord.Upright(0, 0, 1, 1) with
        {
            Page = (byte)page,
            Left = (ushort)(x + 1),
            Right = (ushort)x,
            Top = (ushort)y,
            Bottom = (ushort)(y + 1),
        };

    sealed class Card : ILayers
    {
        readonly List<byte[]> _layers = [];

        public int Count => _layers.Count;

        public void Grow(int by)
        {
            while (by-- > 0)
            {
                _layers.Add(new byte[ISurface.PageSize * ISurface.PageSize]);
                // A card hands out memory as others have left it.
                Array.Fill(_layers[^1], (byte)255);
            }
        }

        public void Put(int layer, int x, int y, int width, int height, ReadOnlySpan<byte> pixels)
        {
            for (int row = 0; row < height; row++)
            for (int column = 0; column < width; column++)
                _layers[layer][(y + row) * ISurface.PageSize + x + column] = pixels[(row * width + column) * 4];
        }

        public int At(int layer, int x, int y) => _layers[layer][y * ISurface.PageSize + x];
    }
}
