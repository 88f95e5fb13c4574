using System.Buffers;
using Engine;

/// <summary>
/// What lies on the graphics card: a few layers with the pictures that are seen, and with the pages that are filled in
/// play. A picture comes when it is first shown. Without room, the layer with the least that was seen of late begins
/// anew.
/// </summary>
sealed class PictureLayers(PicturePixels pixels, ILayers texture)
{
    const int Size = ISurface.PageSize,
        FirstLayers = 2;

    /// <summary>What was seen in the last ten seconds will soon be wanted again.</summary>
    const int RecentPictures = 600;

    readonly List<Layer> _layers = [];
    readonly int[] _layerOfPage = new int[ISurface.FreshPages];
    readonly List<int> _wanted = [];
    readonly Spot[] _spots = new Spot[pixels.Count];
    long _picture;

    /// <summary>Has all there that the next picture shows.</summary>
    public void Bring(SpriteList lights, SpriteList sprites)
    {
        _picture++;
        See(lights);
        See(sprites);
        if (_wanted.Count == 0)
            return;
        _wanted.Sort((one, other) => pixels[other].Height - pixels[one].Height);
        // Another layer may have to begin anew for them, and what it held is then wanted too.
        for (int i = 0; i < _wanted.Count; i++)
            Place(_wanted[i]);
        Fill([.. _wanted.Distinct()]);
        _wanted.Clear();
    }

    /// <summary>The same sprites, as the card finds their pictures.</summary>
    public void Point(ReadOnlySpan<SpriteRecord> sprites, Span<SpriteRecord> into)
    {
        sprites.CopyTo(into);
        foreach (ref SpriteRecord sprite in into[..sprites.Length])
            if (sprite.Page >= ISurface.ReceivedPage)
                sprite.Page = (byte)_layerOfPage[sprite.Page - ISurface.ReceivedPage];
            else if (PieceOf(sprite) is >= 0 and var piece)
            {
                Spot spot = _spots[piece];
                sprite.Page = spot.Layer;
                sprite.Left = (ushort)(sprite.Left + spot.Right);
                sprite.Right = (ushort)(sprite.Right + spot.Right);
                sprite.Top = (ushort)(sprite.Top + spot.Down);
                sprite.Bottom = (ushort)(sprite.Bottom + spot.Down);
            }
    }

    /// <summary>The layer of a page that is filled in play.</summary>
    public int Fresh(int page)
    {
        ref int layer = ref _layerOfPage[page - ISurface.ReceivedPage];
        if (_layers.Count > 0 && _layers[layer].IsFresh && _layers[layer].Page == page)
            return layer;
        layer = _layers.FindIndex(static one => one.IsEmpty);
        if (layer < 0)
        {
            layer = _layers.Count;
            Grow();
        }
        _layers[layer].Page = page;
        // What lay there would show at the edges of letters.
        texture.Clear(layer);
        return layer;
    }

    int PieceOf(in SpriteRecord sprite) =>
        sprite.Kind is SpriteKind.Picture or SpriteKind.Dial
            ? pixels.Find(sprite.Page, Math.Min(sprite.Left, sprite.Right), Math.Min(sprite.Top, sprite.Bottom))
            : -1;

    void See(SpriteList list)
    {
        foreach (ref readonly SpriteRecord sprite in list.Sprites)
        {
            if (sprite.Page >= ISurface.ReceivedPage || PieceOf(sprite) is not (>= 0 and var piece))
                continue;
            ref Spot spot = ref _spots[piece];
            if (!spot.IsThere && spot.Seen != _picture)
                _wanted.Add(piece);
            spot.Seen = _picture;
        }
    }

    void Place(int piece)
    {
        PixelPiece wanted = pixels[piece];
        for (; ; )
        {
            for (int i = 0; i < _layers.Count; i++)
                if (!_layers[i].IsFresh && _layers[i].Room.Place(wanted.Width, wanted.Height) is { } place)
                {
                    _layers[i].Pieces.Add(piece);
                    _spots[piece] = new()
                    {
                        IsThere = true,
                        Layer = (byte)i,
                        Right = place.X - wanted.X,
                        Down = place.Y - wanted.Y,
                        Seen = _picture,
                    };
                    return;
                }
            if (!BeginAnew())
                Grow();
        }
    }

    /// <summary>False when more than half of each layer was seen of late.</summary>
    bool BeginAnew()
    {
        (Layer? best, int least) = (null, Size * Size / 2);
        foreach (Layer layer in _layers)
        {
            if (layer.IsFresh || layer.Begun == _picture)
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

    void Grow()
    {
        int more = _layers.Count == 0 ? FirstLayers : 1;
        for (int i = 0; i < more; i++)
            _layers.Add(new());
        texture.Grow(more);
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

        /// <summary>Filled in play, and with nothing else.</summary>
        public int? Page { get; set; }
        public bool IsFresh => Page is not null;
        public bool IsEmpty => !IsFresh && Pieces.Count == 0;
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
