using Engine;

/// <summary>Darkens the whole room, except for the characters that the moment is about.</summary>
public class RoomVeil : Drawn
{
    protected const int InFront = 20_000;
    const float ComeSeconds = 0.2f,
        GoSeconds = 0.3f;

    readonly List<Drawn> _raised = [],
        _found = [];
    double _since;

    protected bool IsLeaving { get; private set; }

    /// <summary>How dark it is now, from 0 to 1.</summary>
    float Part
    {
        get
        {
            float part = (float)(Clock.RealTime - _since) / (IsLeaving ? GoSeconds : ComeSeconds);
            return Math.Clamp(IsLeaving ? 1 - part : part, 0, 1);
        }
    }

    /// <summary>Draws a character in front of the dark. Must be called only once for each.</summary>
    public void Raise(SceneObject body)
    {
        _found.Clear();
        body.GetAllInChildren(_found);
        foreach (Drawn part in _found)
        {
            part.order += InFront;
            _raised.Add(part);
        }
    }

    /// <summary>The colours come back.</summary>
    public virtual void Leave()
    {
        Lower();
        // If it isn't fully dark yet, it brightens from there. Otherwise it would turn dark for a moment.
        _since = Clock.RealTime - (1 - Part) * GoSeconds;
        IsLeaving = true;
    }

    public override void Draw(SpriteList into, in View view) =>
        into.Add(
            SpriteRecord.Upright(CanvasFit.Width / 2, CanvasFit.Height / 2, 2 * view.Reach.X, 2 * view.Reach.Y) with
            {
                Kind = SpriteKind.Plain,
                Tint = tint.WithAlpha(tint.A * Part).Packed,
            }
        );

    protected override void Enabled()
    {
        base.Enabled();
        _since = Clock.RealTime;
        order = InFront;
    }

    protected override void Update()
    {
        if (IsLeaving && Part <= 0)
            Object.Destroy();
    }

    protected override void Destroyed() => Lower();

    void Lower()
    {
        foreach (Drawn part in _raised)
            // A character who has moved meanwhile already has his usual order again.
            if (part.order >= InFront)
                part.order -= InFront;
        _raised.Clear();
    }
}
