using System.Numerics;
using Engine;

/// <summary>The bar beside a hero who charges his skill. Each stage fills over the colour of the one before.</summary>
public sealed class ChargeBarController : Component
{
    public required Bar fillRenderer,
        backgroundRenderer,
        frameRenderer;
    public Bar? backRenderer;

    /// <summary>Closes around a hero who holds on, and is closed as long as he may let go.</summary>
    public required Sprite ring;

    /// <summary>The scale of the ring at the beginning, and when it is closed.</summary>
    public float openRing = 3.6f,
        closedRing = 1.6f;
    public bool hideOnAwake = true;

    /// <summary>One colour for each stage; the last one also for all after it.</summary>
    public Color[] stageColors =
    [
        Color.Parse("#35d9ff"),
        Color.Parse("#3d8bff"),
        Color.Parse("#b45cff"),
        Color.Parse("#ff5fd2"),
        Color.White,
    ];

    /// <summary>The colour of the frame once the skill may be let go.</summary>
    public Color readyColor = Color.Parse("#ffc63d");

    static readonly Color _empty = new(0, 0, 0, 0.5f);

    Character? _hero;
    float _baseWidth = 1,
        _closed;
    Color _frame;

    protected override void Created()
    {
        _hero = Object.GetInParents<Character>();
        _baseWidth = fillRenderer.size.X;
        _frame = frameRenderer.tint;
        if (hideOnAwake)
            Hide();
    }

    public void BeginCharge() => SetProgress(0, 1);

    public void CompleteCharge(int level) => SetProgress(1, level);

    public void SetProgress(float normalized, int level)
    {
        _closed = level > 1 ? 1 : Math.Clamp(normalized, 0, 1);
        frameRenderer.tint = normalized >= 1 || level > 1 ? readyColor : _frame;
        EnsureVisible();
        fillRenderer.size.X = _baseWidth * Math.Clamp(normalized, 0, 1);
        if (stageColors.Length == 0)
            return;
        fillRenderer.tint = stageColors[Math.Clamp(level - 1, 0, stageColors.Length - 1)];
        backgroundRenderer.tint = level < 2 ? _empty : stageColors[Math.Min(level - 2, stageColors.Length - 1)];
    }

    public void Hide()
    {
        SetAlpha(0);
        fillRenderer.size.X = 0;
    }

    public void EnsureVisible() => SetAlpha(1);

    /// <summary>
    /// Keeps the bar behind the hero's back, since he raises his weapon before him. Figures are drawn looking left.
    /// </summary>
    protected override void LateUpdate()
    {
        float x = MathF.Abs(Object.LocalPosition.X) * (_hero is { Renderer.Object.LocalScale.X: > 0 } ? 1 : -1);
        if (Object.LocalPosition.X != x)
            Object.LocalPosition = Object.LocalPosition with { X = x };
        ShowRing();
    }

    void ShowRing()
    {
        const float Chest = 0.25f,
            Pale = 0.7f;
        ring.Object.IsOn = _hero is Player { IsChargingActiveSkill: true };
        if (!ring.Object.IsOn || _hero is not { } hero)
            return;
        ring.Object.Position = hero.Object.Position + new Vector2(0, Chest);
        ring.Object.LocalScale = new(float.Lerp(openRing, closedRing, _closed));
        ring.tint = _closed >= 1 ? readyColor : stageColors[0].WithAlpha(Pale);
    }

    void SetAlpha(float alpha) => Bar.Show(alpha, fillRenderer, backgroundRenderer, frameRenderer, backRenderer);
}
