using System.Numerics;
using Engine;

/// <summary>The bar beside a hero who charges his skill. Each stage fills over the colour of the one before.</summary>
public sealed class ChargeBarController : Component
{
    public required Bar fillRenderer,
        backgroundRenderer,
        frameRenderer;
    public Bar? backRenderer;

    /// <summary>Says what the bar fills for.</summary>
    public required Sprite skill;

    /// <summary>Closes around the hero while he charges. Once it is closed, the skill can be released.</summary>
    public required Sprite ring;

    /// <summary>Marks from the start how far the ring has to close.</summary>
    public required Sprite goal;

    /// <summary>The scale of the ring at the beginning, and when it is closed.</summary>
    public float openRing = 3.6f,
        closedRing = 1.6f;
    public bool hideOnAwake = true;

    /// <summary>One colour for each stage. Later stages have the last one.</summary>
    public Color[] stageColors =
    [
        Color.Parse("#35d9ff"),
        Color.Parse("#3d8bff"),
        Color.Parse("#b45cff"),
        Color.Parse("#ff5fd2"),
        Color.White,
    ];

    /// <summary>The ring until then. Players who wait for gold take any warm colour for it.</summary>
    public Color closingColor = Color.Parse("#ffffffa0");

    /// <summary>The colour of ring and frame once the skill can be released.</summary>
    public Color readyColor = Color.Parse("#ffc63d");

    /// <summary>The colour of a charge that is lost because the skill was released too early.</summary>
    public Color lostColor = Color.Parse("#a49db4");

    const float RunsOutSeconds = 0.45f;

    static readonly Color _empty = new(0, 0, 0, 0.5f);

    Player _hero = null!; // Set when it is created.
    float _baseWidth = 1,
        _closed;
    Color _frame;

    /// <summary>How many stages are full, and when the last of them was, in game time.</summary>
    int _fullStages;
    double _fullAt;

    /// <summary>
    /// What was charged when the skill was released too early, and when that was. Null while nothing is lost.
    /// </summary>
    (float Charge, double At)? _lost;

    protected override void Created()
    {
        _hero = Object.NeedInParents<Player>();
        _baseWidth = fillRenderer.size.X;
        _frame = frameRenderer.tint;
        if (hideOnAwake)
            Hide();
    }

    public void BeginCharge()
    {
        _lost = null;
        SetProgress(0, 1);
    }

    public void CompleteCharge(int level) => SetProgress(1, level);

    public void SetProgress(float normalized, int level)
    {
        int fullStages = normalized >= 1 ? level : level - 1;
        if (fullStages > _fullStages)
            _fullAt = Clock.Time;
        _fullStages = fullStages;
        float filled = Math.Clamp(normalized, 0, 1);
        _closed = fullStages > 0 ? 1 : filled;
        frameRenderer.tint = fullStages > 0 ? readyColor : _frame;
        EnsureVisible();
        fillRenderer.size.X = _baseWidth * filled;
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
    /// Lets bar and ring run out visibly, even if they are hidden already: the skill was released too early.
    /// </summary>
    public void RunOut() => _lost = (_closed, Clock.Time);

    /// <summary>
    /// Keeps the bar behind the hero's back, since he raises his weapon in front of him. Figures are drawn facing left.
    /// </summary>
    protected override void LateUpdate()
    {
        float x = MathF.Abs(Object.LocalPosition.X) * (_hero.Renderer.Object.LocalScale.X > 0 ? 1 : -1);
        if (Object.LocalPosition.X != x)
            Object.LocalPosition = Object.LocalPosition with { X = x };
        if (_lost is { } lost)
            ShowLoss(lost.Charge, (float)(Clock.Time - lost.At) / RunsOutSeconds);
        else if (_hero.IsChargingActiveSkill)
            ShowCharge();
        else if (_hero.WaitsToCharge)
            ShowRing(0, closingColor);
        else
            ring.Object.IsOn = goal.Object.IsOn = false;
    }

    void ShowCharge()
    {
        const float PulseSeconds = 0.3f,
            Larger = 0.6f;
        if (_fullStages == 0)
        {
            ShowRing(_closed, closingColor);
            return;
        }
        float pulse = Math.Max(0, 1 - (float)(Clock.Time - _fullAt) / PulseSeconds);
        ShowRing(1, Color.Mix(readyColor, Color.White, pulse), 1 + Larger * pulse);
    }

    void ShowLoss(float charge, float part)
    {
        if (part >= 1)
        {
            _lost = null;
            _hero.HideChargeBar(true);
            return;
        }
        float left = charge * (1 - part);
        EnsureVisible();
        (fillRenderer.size.X, fillRenderer.tint) = (_baseWidth * left, lostColor);
        ShowRing(left, lostColor.WithAlpha(1 - part));
    }

    void ShowRing(float closed, Color color, float larger = 1)
    {
        const float Chest = 0.25f;
        // Whoever charges looks at the ring, and any other colour would draw his eyes away from the red below it.
        bool isWarned = _lost is null && _hero.IsWarned;
        ring.Object.IsOn = true;
        goal.Object.IsOn = closed < 1 && !isWarned;
        ring.Object.Position = goal.Object.Position = _hero.Object.Position + new Vector2(0, Chest);
        goal.Object.LocalScale = new(closedRing);
        ring.Object.LocalScale = new(float.Lerp(openRing, closedRing, closed) * larger);
        ring.tint = isWarned ? _hero.dangerColor : color;
    }

    void SetAlpha(float alpha)
    {
        Bar.Show(alpha, fillRenderer, backgroundRenderer, frameRenderer, backRenderer);
        skill.Object.IsOn = alpha > 0;
    }
}
