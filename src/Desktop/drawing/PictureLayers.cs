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
    readonly CardPlace[] _filled = new CardPlace[ISurface.FilledPages];
    readonly List<int> _wanted = [];
    readonly CardPlace[] _places = new CardPlace[pixels.Count];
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
            CardPlace place;
            if (sprite.Page >= ISurface.FirstFilledPage)
                place = _filled[sprite.Page - ISurface.FirstFilledPage];
            else if (PieceOf(sprite) is { } piece)
                place = _places[piece];
            else
                continue;
            sprite.Page = place.Layer;
            sprite.Left = (ushort)(sprite.Left + place.Right);
            sprite.Right = (ushort)(sprite.Right + place.Right);
            sprite.Top = (ushort)(sprite.Top + place.Down);
            sprite.Bottom = (ushort)(sprite.Bottom + place.Down);
        }
    }

    /// <summary>Puts pixels on a page that the game itself fills.</summary>
    public void Put(int page, int x, int y, int width, int height, ReadOnlySpan<byte> given)
    {
        ref CardPlace place = ref _filled[page - ISurface.FirstFilledPage];
        if (!place.IsThere)
            Empty(page);
        texture.Put(place.Layer, x + place.Right, y + place.Down, width, height, given);
    }

    /// <summary>Clears such a page. Old pixels would show at the edges of letters.</summary>
    public void Empty(int page)
    {
        const int RowsAtOnce = 64;
        (int width, int height) =
            page == ISurface.ReceivedPage ? (Size, Size) : (ISurface.LetterPageWidth, ISurface.LetterPageHeight);
        ref CardPlace place = ref _filled[page - ISurface.FirstFilledPage];
        if (!place.IsThere)
            place = Reserve(width, height);
        GrowCard();
        var nothing = new byte[width * RowsAtOnce * 4];
        for (int row = 0; row < height; row += RowsAtOnce)
            texture.Put(place.Layer, place.Right, place.Down + row, width, RowsAtOnce, nothing);
    }

    /// <summary>
    /// Finds room for such a page, if possible in a layer that has one already: these layers are never emptied, so
    /// there should be few of them.
    /// </summary>
    CardPlace Reserve(int width, int height)
    {
        while (true)
        {
            foreach (Layer layer in _layers.OrderByDescending(static one => one.HasFilledPage))
            {
                if (layer.Room.Place(width, height) is not { } place)
                    continue;
                layer.HasFilledPage = true;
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
            if (sprite.Page >= ISurface.FirstFilledPage || PieceOf(sprite) is not { } piece)
                continue;
            ref CardPlace place = ref _places[piece];
            if (!place.IsThere && place.Seen != _picture)
                _wanted.Add(piece);
            place.Seen = _picture;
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
            _places[piece] = new()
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

    /// <summary>Empties the layer whose pictures were seen least of late. False when none may be emptied.</summary>
    bool BeginAnew()
    {
        if (LeastSeen() is not { } layer)
            return false;
        foreach (int piece in layer.Pieces)
        {
            _places[piece].IsThere = false;
            if (_places[piece].Seen == _picture)
                _wanted.Add(piece);
        }
        layer.Pieces.Clear();
        layer.Room = new(Size);
        layer.Begun = _picture;
        return true;
    }

    /// <summary>
    /// The layer with the fewest pixels that were seen of late. Null when none may be emptied: where they are more than
    /// half of a layer, it stays.
    /// </summary>
    Layer? LeastSeen()
    {
        Layer? best = null;
        int least = Size * Size / 2;
        foreach (Layer layer in _layers)
        {
            if (layer.HasFilledPage || layer.Begun == _picture)
                continue;
            int recent = 0;
            foreach (int piece in layer.Pieces)
                if (_places[piece].Seen > _picture - RecentPictures)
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
        GameFiles.ReadBaked("pictures", () =>
            Parallel.For(0, pieces.Length, i => pixels.Read(pieces[i], unpacked.AsSpan(starts[i])))
        );
        for (int i = 0; i < pieces.Length; i++)
        {
            (PixelPiece piece, CardPlace place) = (pixels[pieces[i]], _places[pieces[i]]);
            texture.Put(
                place.Layer,
                piece.X + place.Right,
                piece.Y + place.Down,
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
        public bool HasFilledPage { get; set; }
    }

    /// <summary>
    /// Where a piece lies on the card: how far to the right and down from its place on its baked page.
    /// </summary>
    struct CardPlace
    {
        public bool IsThere;
        public byte Layer;
        public int Right,
            Down;
        public long Seen;
    }
}
