using System.Numerics;
using Engine;

/// <summary>
/// The small numbers that fly up from those who are hit or healed. Each hit has its own number, however many there are.
/// </summary>
public class DamageNumberManager : Singleton<DamageNumberManager>
{
    /// <summary>Without it no number is ever shown.</summary>
    public Template? viewPrefab;
    public int preloadCount = 6;
    public SceneObject? viewRoot;

    /// <summary>In cells, above the place that a request names.</summary>
    public float defaultYOffset = 1.35f;
    public DamageNumberMotion defaultMotion = DamageNumberMotion.Default;
    public List<StyleMotionOverride> styleMotionOverrides = [];

    readonly Dictionary<DamageNumberStyle, DamageNumberGlyphs> _glyphs = [];
    readonly List<(Vector3 Place, double Time)> _recent = new(16);
    readonly List<DamageNumberToken> _tokens = new(8);
    readonly List<DamageNumberGlyph> _row = new(8);

    public virtual void ShowNumber(DamageNumberRequest request)
    {
        bool isNothing =
            request is { Value: 0, Symbol: DamageNumberSymbol.None, AppendShieldIcon: false, ForceShow: false };
        if (isNothing || viewPrefab is null)
            return;
        DamageNumberGlyphs glyphs = GlyphsOf(request.Style);
        _row.Clear();
        if (glyphs.Get(request.Symbol) is { } symbol)
            _row.Add(symbol);
        _tokens.Clear();
        // The smallest int has no positive partner.
        DamageNumberToken.Write(Math.Abs((long)request.Value), _tokens);
        foreach (DamageNumberToken token in _tokens)
            _row.Add(glyphs.Get(token));
        if (request.AppendShieldIcon)
            _row.Add(glyphs.ShieldIcon);
        glyphs.Translate(Game.Of<Texts>());

        Vector3 place = request.WorldPosition + new Vector3(0, defaultYOffset + request.AdditionalYOffset, 0);
        place.Y += TakeRoom(place);
        Pool.Get(viewPrefab, new(place.X, place.Y))
            .Need<DamageNumberView>()
            .Play(_row, place, MotionOf(request), glyphs.Word, request.IsSmall);
    }

    /// <summary>Called by the view when it has played.</summary>
    public static void Release(DamageNumberView view) => Pool.Return(view.Object);

    protected override void Created()
    {
        base.Created();
        if (IsAlive && viewPrefab is not null)
            Game.Pool.Warm(viewPrefab, preloadCount, viewRoot ?? Object);
    }

    /// <summary>Takes a place for a number, since two in the same one would read as one longer number.</summary>
    /// <returns>How much higher it begins.</returns>
    float TakeRoom(Vector3 place)
    {
        const float Seconds = 0.15f,
            Near = 0.8f,
            Height = 0.38f;
        // With very many hits at once only the newest are compared.
        const int Most = 64;
        int before = 0,
            over = Math.Max(0, _recent.Count - Most);
        while (over < _recent.Count && Clock.IsOver(_recent[over].Time + Seconds))
            over++;
        _recent.RemoveRange(0, over);
        foreach ((Vector3 other, _) in _recent)
            if (Vector3.Distance(other, place) < Near)
                before++;
        _recent.Add((place, Clock.Time));
        return before * Height;
    }

    DamageNumberGlyphs GlyphsOf(DamageNumberStyle style)
    {
        if (!_glyphs.TryGetValue(style, out DamageNumberGlyphs? glyphs))
            _glyphs[style] = glyphs = DamageNumberGlyphs.Make(style);
        return glyphs;
    }

    DamageNumberMotion MotionOf(in DamageNumberRequest request)
    {
        if (request.MotionSettings.IsDefined)
            return request.MotionSettings;
        foreach (StyleMotionOverride one in styleMotionOverrides)
            if (one.Style == request.Style && one.Motion.IsDefined)
                return one.Motion;
        return defaultMotion.IsDefined ? defaultMotion : DamageNumberMotion.Default;
    }

    /// <summary>One number. Without a motion of its own it moves as its style does.</summary>
    public readonly record struct DamageNumberRequest(
        Vector3 WorldPosition,
        int Value,
        DamageNumberStyle Style,
        DamageNumberSymbol Symbol = DamageNumberSymbol.None,
        bool AppendShieldIcon = false,
        bool ForceShow = false,
        float AdditionalYOffset = 0,
        DamageNumberMotion MotionSettings = default,
        bool IsSmall = false
    );

    public readonly record struct StyleMotionOverride(DamageNumberStyle Style, DamageNumberMotion Motion);
}
