namespace Engine;

/// <summary>A picture by its folder and name, such as "props/pot" or "ui/button".</summary>
public sealed class Picture(string name, PictureBox box, PagePiece? sprite, Slices? slices, FigureDrawing? figure)
{
    /// <summary>How many units of a picture are as long as one cell of the world.</summary>
    public const float UnitsPerCell = 128;

    const float ShardUnits = 20;

    Picture[]? _shards;

    public string Name => name;

    /// <summary>In units, which are pixels of the canvas when the picture is shown at its own size.</summary>
    public PictureBox Box => box;
    public float Width => box.Width;
    public float Height => box.Height;

    /// <summary>The whole picture in one piece; null for figures with clips, which are only stored in parts.</summary>
    public PagePiece? Sprite => sprite;
    public Slices? Slices => slices;

    /// <summary>The picture in parts that can move; null for one without such parts.</summary>
    public FigureDrawing? Figure => figure;

    /// <summary>Small pieces cut out of the picture, which fly about when the thing bursts.</summary>
    public Picture[] Shards => _shards ??= Break();

    public override string ToString() => name;

    /// <summary>Draws it as it was drawn, with its origin at the place of the look.</summary>
    public void Draw(SpriteList list, in Look look)
    {
        if (sprite is not { } piece)
        {
            figure?.Draw(list, default, look);
            return;
        }
        SpriteRecord record = look.Record;
        record.Place(piece, look.Place);
        if (look.OutlineWidth > 0)
            list.AddOutlined([record], look.OutlineWidth, look.OutlineColor.Packed);
        else
            list.Add(record);
    }

    /// <summary>Cuts them from the middles of its largest parts, where no outline runs.</summary>
    Picture[] Break()
    {
        const int Parts = 4;
        // Sorted by hand, or the first foe to burst would wait 10 ms until queries over such pieces have been compiled.
        var largest = new List<PagePiece>(Parts + 1);
        if (sprite is { } whole)
            Consider(whole);
        else if (figure is not null)
            foreach (FigurePiece piece in figure.Pieces)
                if (piece.Part < 0 || !figure.IsGround(piece.Part))
                    Consider(piece.Piece);
        var shards = new Picture[largest.Count];
        for (int i = 0; i < shards.Length; i++)
            shards[i] = Cut(largest[i]);
        return shards;

        void Consider(in PagePiece part)
        {
            if (part.Width <= ShardUnits || part.Height <= ShardUnits)
                return;
            int place = largest.Count;
            while (place > 0 && largest[place - 1].Width * largest[place - 1].Height < part.Width * part.Height)
                place--;
            largest.Insert(place, part);
            if (largest.Count > Parts)
                largest.RemoveAt(Parts);
        }
    }

    Picture Cut(in PagePiece part)
    {
        const float Half = ShardUnits / 2;
        int side = (int)(ShardUnits * (part.Right - part.Left) / part.Width),
            left = (part.Left + part.Right - side) / 2,
            top = (part.Top + part.Bottom - side) / 2;
        return new(
            name,
            new(-Half, -Half, ShardUnits, ShardUnits),
            new PagePiece(
                part.Page,
                (ushort)left,
                (ushort)top,
                (ushort)(left + side),
                (ushort)(top + side),
                -Half,
                -Half,
                ShardUnits,
                ShardUnits
            ),
            slices: null,
            figure: null
        );
    }
}

/// <summary>The drawn area in units. Left and Top are seen from the origin of the picture, y downwards.</summary>
public readonly record struct PictureBox(float Left, float Top, float Width, float Height);
