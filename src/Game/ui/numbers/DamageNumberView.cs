using System.Numerics;
using Engine;

/// <summary>
/// One flying number: it pops up, hops aside and fades. It moves itself, since a tween for each number would allocate
/// memory at each hit.
/// </summary>
public sealed class DamageNumberView : Drawn
{
    /// <summary>
    /// Whether each sign takes as much room as it is wide, instead of <see cref="characterWidth"/>. The decimal point
    /// has a width of its own.
    /// </summary>
    public bool useSpriteWidth;
    public float characterWidth = 0.3f,
        decimalCharacterWidth = 0.12f,
        extraSpacing;
    public float baseScale = 0.7f;

    /// <summary>The size of a number that matters less than others, as a part of theirs.</summary>
    public float smallPart = 0.6f;

    readonly List<DamageNumberGlyph> _glyphs = new(8);
    readonly List<float> _middles = new(8);
    TextBlock? _word;
    DamageNumberMotion _motion;
    Vector2 _from,
        _way;
    double _start;
    float _size;

    /// <summary>What a player reads.</summary>
    public string Value => string.Concat(_glyphs.Select(glyph => glyph.Sign));

    /// <summary>
    /// Scales the signs so that they have their own size when the number rests at <see cref="baseScale"/>.
    /// </summary>
    float CellsPerUnit => 1 / (Picture.UnitsPerCell * baseScale);

    public void Play(
        List<DamageNumberGlyph> sprites,
        Vector3 worldPosition,
        DamageNumberMotion motion,
        TextBlock? word = null,
        bool isSmall = false
    )
    {
        _glyphs.Clear();
        _glyphs.AddRange(sprites);
        LayOut();
        Object.Position = new(worldPosition.X, worldPosition.Y);
        // Nobody could read a smaller one.
        _word = isSmall ? null : word;
        _size = isSmall ? baseScale * smallPart : baseScale;
        _motion = motion;
        _start = Clock.Time;
        _from = Object.LocalPosition;
        _way = new(Game.Of<IChance>().Between(-motion.HorizontalRange, motion.HorizontalRange), motion.JumpHeight);
        Show(0);
    }

    protected override void Update()
    {
        if (Clock.IsOver(_start + PopMotion.Seconds(_motion.PopDuration, _motion.JumpDuration, _motion.FadeDuration)))
            DamageNumberManager.Release(this);
        else
            Show((float)(Clock.Time - _start));
    }

    protected override void Disabled()
    {
        base.Disabled();
        // If something else than the pool has switched it off, it must still return there.
        if (Object.Get<PoolKeyHolder>() is { IsIdle: false })
            DamageNumberManager.Release(this);
    }

    public override void Draw(SpriteList into, in View view)
    {
        Matrix3x2 toList = Matrix3x2.CreateScale(CellsPerUnit, -CellsPerUnit) * Object.ToWorld * view.Matrix;
        for (int i = 0; i < _glyphs.Count; i++)
            _glyphs[i].DrawEdge(into, PlaceOf(i) * toList, tint);
        for (int i = 0; i < _glyphs.Count; i++)
            _glyphs[i].DrawFace(into, PlaceOf(i) * toList, tint);
        if (_word is null)
            return;
        Vector2 size = _word.Size;
        _word.Draw(
            into,
            Matrix3x2.CreateTranslation(-size.X / 2, -_glyphs[0].Size.Y / 2 - size.Y * 0.65f) * toList,
            tint
        );
    }

    Matrix3x2 PlaceOf(int i)
    {
        Vector2 size = _glyphs[i].Size;
        return Matrix3x2.CreateTranslation(_middles[i] / CellsPerUnit - size.X / 2, -size.Y / 2);
    }

    void LayOut()
    {
        float total = extraSpacing * (_glyphs.Count - 1);
        foreach (DamageNumberGlyph glyph in _glyphs)
            total += WidthOf(glyph);
        _middles.Clear();
        float left = -total / 2;
        foreach (DamageNumberGlyph glyph in _glyphs)
        {
            float width = WidthOf(glyph);
            _middles.Add(left + width / 2);
            left += width + extraSpacing;
        }
    }

    float WidthOf(DamageNumberGlyph glyph) =>
        glyph.IsDecimalPoint ? decimalCharacterWidth
        : useSpriteWidth || characterWidth <= 0 ? glyph.Size.X * CellsPerUnit
        : characterWidth;

    void Show(float seconds)
    {
        float after = seconds - _motion.PopDuration;
        Object.LocalScale = new(_size * PopMotion.Scale(seconds, _motion.PopDuration, _motion.PopScale));
        tint = Color.White.WithAlpha(PopMotion.Alpha(after, _motion.JumpDuration, _motion.FadeDuration));
        float part = Ease.OutCubic.At(PopMotion.Part(after, _motion.JumpDuration));
        Object.LocalPosition = _from + _way * part + new Vector2(0, 2 * _motion.JumpHeight * part * (1 - part));
    }
}
