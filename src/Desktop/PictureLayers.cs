using System.Buffers;
using Engine;

/// <summary>
/// Decides which pictures lie on the graphics card, and where. They are packed into a few layers, beside the pages that
/// the game itself fills, such as those with letters. A picture is uploaded when it is first shown. When there is no
/// more room, the layer whose pictures were seen least of late is emptied and begins anew. A layer with a page of the
/// game's own never is, since that page couldn't be loaded again.
/// </summary>
sealed class PictureLayers(PicturePixels pixels, ILayers texture)
{
    const int Size = ISurface.PageSize;

    /// <summary>
    /// A piece that was seen within this many pictures (ten seconds) will probably be wanted again soon.
    /// </summary>
    const int RecentPictures = 600;

    /// <summary>
    /// How much is unpacked at a time. All pictures of a new scene at once would take 16 MB more, which the pool of
    /// arrays would never give back.
    /// </summary>
    const int BytesAtOnce = 4 << 20;

    readonly List<Layer> _layers = [];
    readonly Spot[] _fresh = new Spot[ISurface.FreshPages];
    readonly List<int> _wanted = [];
    readonly Spot[] _spots = new Spot[pixels.Count];
    long _picture;
    int _layersOnCard;

    /// <summary>Makes sure that everything the next picture shows is on the card.</summary>
    public void Bring(SpriteList lights, SpriteList sprites)
    {
        _picture++;
        See(lights);
        See(sprites);
        if (_wanted.Count == 0)
            return;
        _wanted.Sort((one, other) => pixels[other].Height - pixels[one].Height);
        // No foreach, since the list may grow: when a layer is emptied, those of its pieces that are still seen are
        // added.
        for (int i = 0; i < _wanted.Count; i++)
            Place(_wanted[i]);
        GrowCard();
        FillInBatches([.. _wanted.Distinct()]);
        _wanted.Clear();
    }

    /// <summary>Copies the sprites, and points each copy to where its picture lies on the card.</summary>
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

    /// <summary>Puts pixels on a page that the game itself fills.</summary>
    public void Put(int page, int x, int y, int width, int height, ReadOnlySpan<byte> given)
    {
        ref Spot spot = ref _fresh[page - ISurface.ReceivedPage];
        if (!spot.IsThere)
            Empty(page);
        texture.Put(spot.Layer, x + spot.Right, y + spot.Down, width, height, given);
    }

    /// <summary>Clears such a page. Old pixels would show at the edges of letters.</summary>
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

    /// <summary>
    /// Finds room for such a page, if possible in a layer that has one already: these layers are never emptied, so
    /// there should be few of them.
    /// </summary>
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

    /// <summary>
    /// Empties the layer whose pictures were seen least of late. False when more than half of each layer was.
    /// </summary>
    bool BeginAnew()
    {
        if (LeastSeen() is not { } layer)
            return false;
        foreach (int piece in layer.Pieces)
        {
            _spots[piece].IsThere = false;
            if (_spots[piece].Seen == _picture)
                _wanted.Add(piece);
        }
        layer.Pieces.Clear();
        layer.Room = new(Size);
        layer.Begun = _picture;
        return true;
    }

    /// <summary>The layer with the fewest pixels that were seen of late; null when none may be emptied.</summary>
    Layer? LeastSeen()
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
        return best;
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

    /// <summary>Adds all new layers at once, since the card copies the old ones each time.</summary>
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
        /// The last picture for which this layer was emptied. That happens once per picture at most, or two pieces that
        /// don't fit beside each other would push one another out for ever.
        /// </summary>
        public long Begun { get; set; }

        /// <summary>Whether it has a page that the game itself fills.</summary>
        public bool HasFresh { get; set; }
    }

    /// <summary>
    /// Where a piece lies on the card: how far to the right and down from its place on its baked page.
    /// </summary>
    struct Spot
    {
        public bool IsThere;
        public byte Layer;
        public int Right,
            Down;
        public long Seen;
    }
}
