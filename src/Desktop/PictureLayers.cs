using System.Buffers;
using Engine;

/// <summary>
/// What lies on the graphics card: a few layers with the pictures that are seen, and between them the pages that are
/// filled in play. A picture comes when it is first shown. Without room, the layer with the least that was seen of late
/// begins anew, unless such a page lies there: nobody could bring that again.
/// </summary>
sealed class PictureLayers(PicturePixels pixels, ILayers texture)
{
    const int Size = ISurface.PageSize;

    /// <summary>A piece that was seen within so many pictures, or ten seconds, will soon be wanted again.</summary>
    const int RecentPictures = 600;

    /// <summary>
    /// Together, the pictures of a new scene would need 16 MB more for a moment, and the game kept them.
    /// </summary>
    const int BytesAtOnce = 4 << 20;

    readonly List<Layer> _layers = [];
    readonly Spot[] _fresh = new Spot[ISurface.FreshPages];
    readonly List<int> _wanted = [];
    readonly Spot[] _spots = new Spot[pixels.Count];
    long _picture;
    int _layersOnCard;

    /// <summary>Has all there that the next picture shows.</summary>
    public void Bring(SpriteList lights, SpriteList sprites)
    {
        _picture++;
        See(lights);
        See(sprites);
        if (_wanted.Count == 0)
            return;
        _wanted.Sort((one, other) => pixels[other].Height - pixels[one].Height);
        // By number, since the list may grow: a layer that begins anew for them adds the pieces that it held.
        for (int i = 0; i < _wanted.Count; i++)
            Place(_wanted[i]);
        GrowCard();
        FillInBatches([.. _wanted.Distinct()]);
        _wanted.Clear();
    }

    /// <summary>Copies the sprites, with the places at which the card finds their pictures.</summary>
    public void Point(ReadOnlySpan<SpriteRecord> sprites, Span<SpriteRecord> into)
    {
        sprites.CopyTo(into);
        foreach (ref SpriteRecord sprite in into[..sprites.Length])
        {
            Spot spot;
            if (sprite.Page >= ISurface.ReceivedPage)
                spot = _fresh[sprite.Page - ISurface.ReceivedPage];
            else if (PieceOf(sprite) is { } piece)
                spot = _spots[piece];
            else
                continue;
            sprite.Page = spot.Layer;
            sprite.Left = (ushort)(sprite.Left + spot.Right);
            sprite.Right = (ushort)(sprite.Right + spot.Right);
            sprite.Top = (ushort)(sprite.Top + spot.Down);
            sprite.Bottom = (ushort)(sprite.Bottom + spot.Down);
        }
    }

    /// <summary>Puts pixels on a page that is filled in play.</summary>
    public void Put(int page, int x, int y, int width, int height, ReadOnlySpan<byte> given)
    {
        ref Spot spot = ref _fresh[page - ISurface.ReceivedPage];
        if (!spot.IsThere)
            Empty(page);
        texture.Put(spot.Layer, x + spot.Right, y + spot.Down, width, height, given);
    }

    /// <summary>Takes all off it. What lay there would show at the edges of letters.</summary>
    public void Empty(int page)
    {
        const int RowsAtOnce = 64;
        (int width, int height) =
            page == ISurface.ReceivedPage ? (Size, Size) : (ISurface.LetterPageWidth, ISurface.LetterPageHeight);
        ref Spot spot = ref _fresh[page - ISurface.ReceivedPage];
        if (!spot.IsThere)
            spot = Reserve(width, height);
        GrowCard();
        var nothing = new byte[width * RowsAtOnce * 4];
        for (int row = 0; row < height; row += RowsAtOnce)
            texture.Put(spot.Layer, spot.Right, spot.Down + row, width, RowsAtOnce, nothing);
    }

    /// <summary>Beside others of its kind, if there is room: where one lies, no pictures are exchanged.</summary>
    Spot Reserve(int width, int height)
    {
        while (true)
        {
            foreach (Layer layer in _layers.OrderByDescending(static one => one.HasFresh))
            {
                if (layer.Room.Place(width, height) is not { } place)
                    continue;
                layer.HasFresh = true;
                return new()
                {
                    IsThere = true,
                    Layer = (byte)_layers.IndexOf(layer),
                    Right = place.X,
                    Down = place.Y,
                };
            }
            _layers.Add(new());
        }
    }

    int? PieceOf(in SpriteRecord sprite) =>
        sprite.Kind is SpriteKind.Picture or SpriteKind.Dial
            ? pixels.Find(sprite.Page, Math.Min(sprite.Left, sprite.Right), sprite.Top)
            : null;

    void See(SpriteList list)
    {
        foreach (ref readonly SpriteRecord sprite in list.Sprites)
        {
            if (sprite.Page >= ISurface.ReceivedPage || PieceOf(sprite) is not { } piece)
                continue;
            ref Spot spot = ref _spots[piece];
            if (!spot.IsThere && spot.Seen != _picture)
                _wanted.Add(piece);
            spot.Seen = _picture;
        }
    }

    void Place(int piece)
    {
        while (!TryPlace(piece))
            if (!BeginAnew())
                _layers.Add(new());
    }

    bool TryPlace(int piece)
    {
        PixelPiece wanted = pixels[piece];
        for (int i = 0; i < _layers.Count; i++)
        {
            if (_layers[i].Room.Place(wanted.Width, wanted.Height) is not { } place)
                continue;
            _layers[i].Pieces.Add(piece);
            _spots[piece] = new()
            {
                IsThere = true,
                Layer = (byte)i,
                Right = place.X - wanted.X,
                Down = place.Y - wanted.Y,
                Seen = _picture,
            };
            return true;
        }
        return false;
    }

    /// <summary>False when more than half of each layer was seen of late.</summary>
    bool BeginAnew()
    {
        Layer? best = null;
        int least = Size * Size / 2;
        foreach (Layer layer in _layers)
        {
            if (layer.HasFresh || layer.Begun == _picture)
                continue;
            int recent = 0;
            foreach (int piece in layer.Pieces)
                if (_spots[piece].Seen > _picture - RecentPictures)
                    recent += pixels[piece].Bytes / 4;
            if (recent < least)
                (best, least) = (layer, recent);
        }
        if (best is null)
            return false;
        foreach (int piece in best.Pieces)
        {
            _spots[piece].IsThere = false;
            if (_spots[piece].Seen == _picture)
                _wanted.Add(piece);
        }
        best.Pieces.Clear();
        best.Room = new(Size);
        best.Begun = _picture;
        return true;
    }

    void FillInBatches(int[] pieces)
    {
        (int first, int bytes) = (0, 0);
        for (int i = 0; i < pieces.Length; i++)
        {
            int more = pixels[pieces[i]].Bytes;
            if (i > first && bytes + more > BytesAtOnce)
            {
                Fill(pieces[first..i]);
                (first, bytes) = (i, 0);
            }
            bytes += more;
        }
        Fill(pieces[first..]);
    }

    void Fill(int[] pieces)
    {
        var starts = new int[pieces.Length + 1];
        for (int i = 0; i < pieces.Length; i++)
            starts[i + 1] = starts[i] + pixels[pieces[i]].Bytes;
        byte[] unpacked = ArrayPool<byte>.Shared.Rent(starts[^1]);
        GameFiles.Whole("pictures", () =>
            Parallel.For(0, pieces.Length, i => pixels.Read(pieces[i], unpacked.AsSpan(starts[i])))
        );
        for (int i = 0; i < pieces.Length; i++)
        {
            (PixelPiece piece, Spot spot) = (pixels[pieces[i]], _spots[pieces[i]]);
            texture.Put(
                spot.Layer,
                piece.X + spot.Right,
                piece.Y + spot.Down,
                piece.Width,
                piece.Height,
                unpacked.AsSpan(starts[i])
            );
        }
        ArrayPool<byte>.Shared.Return(unpacked);
    }

    /// <summary>By all that are new at once, since the card copies those that it has.</summary>
    void GrowCard()
    {
        if (_layers.Count > _layersOnCard)
            texture.Grow(_layers.Count - _layersOnCard);
        _layersOnCard = _layers.Count;
    }

    sealed class Layer
    {
        public Skyline Room { get; set; } = new(Size);
        public List<int> Pieces { get; } = [];

        /// <summary>
        /// The picture for which it began anew. Once for each is enough: two that don't fit beside each other would
        /// push one another out for ever.
        /// </summary>
        public long Begun { get; set; }

        /// <summary>A page that is filled in play lies there.</summary>
        public bool HasFresh { get; set; }
    }

    /// <summary>Where a piece lies, as the way from its place on its page.</summary>
    struct Spot
    {
        public bool IsThere;
        public byte Layer;
        public int Right,
            Down;
        public long Seen;
    }
}
