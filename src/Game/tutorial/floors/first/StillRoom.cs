using System.Numerics;
using Engine;

/// <summary>Time stands still: the room turns violet, and only the hero, the red cell and the free one keep their colours.</summary>
public sealed class StillRoom : Drawn
{
    const int InFront = 20_000;
    const float ComeSeconds = 0.2f, GoSeconds = 0.3f, BreathSeconds = 1.6f;

    /// <summary>The only way out.</summary>
    public required Sprite free;

    readonly List<Drawn> _raised = [];
    readonly List<Sprite> _marks = [];
    double _since;
    bool _isLeaving;

    /// <summary>Around whoever must step down.</summary>
    public static StillRoom? Make(Player? hero)
    {
        if (hero is null || Game.Find<Content>()?.Find<Template>("still-room") is not { } template) return null;
        SceneObject made = template.Copy(null, hero.ThisGrid is { } cell ? new(cell.x, cell.y) : hero.Object.Position);
        StillRoom still = made.Get<StillRoom>()!; // Part of its template.
        still.Raise(hero);
        return still;
    }

    /// <summary>The colours come back.</summary>
    public void Leave()
    {
        if (_isLeaving) return;
        Lower();
        (_isLeaving, _since) = (true, Clock.RealTime);
        foreach (Sprite mark in _marks) mark.Object.IsOn = false;
    }

    public override void Draw(SpriteList into, in View view)
    {
        if (tint.A <= 0) return;
        into.Add(SpriteRecord.Upright(CanvasFit.Width / 2, CanvasFit.Height / 2, 2 * view.Reach.X, 2 * view.Reach.Y) with { Kind = SpriteKind.Plain, Tint = tint.WithAlpha(tint.A * Part).Packed });
    }

    protected override void Enabled()
    {
        base.Enabled();
        _since = Clock.RealTime;
        order = InFront;
        Object.GetAllInChildren(_marks);
        foreach (Sprite mark in _marks) mark.order = InFront + 1;
    }

    protected override void Update()
    {
        free.tint = free.tint.WithAlpha(0.75f + 0.25f * MathF.Sin((float)(Clock.RealTime / BreathSeconds % 1) * MathF.Tau));
        if (_isLeaving && Part <= 0) Object.Destroy();
    }

    protected override void Destroyed() => Lower();

    float Part
    {
        get
        {
            float part = (float)(Clock.RealTime - _since) / (_isLeaving ? GoSeconds : ComeSeconds);
            return Math.Clamp(_isLeaving ? 1 - part : part, 0, 1);
        }
    }

    void Raise(Player hero)
    {
        hero.Object.GetAllInChildren(_raised);
        foreach (Drawn part in _raised) part.order += InFront;
    }

    void Lower()
    {
        foreach (Drawn part in _raised)
            if (part.IsAlive && part.order >= InFront) part.order -= InFront;
        _raised.Clear();
    }
}
