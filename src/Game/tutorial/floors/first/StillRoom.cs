using Engine;

/// <summary>
/// Shows that time stands still: the room turns violet, and only the hero, the red cell that will be hit and the free
/// cell keep their colours.
/// </summary>
public sealed class StillRoom : RoomVeil
{
    const float BreathSeconds = 1.6f,
        FreeAlpha = 0.75f,
        FreeBreath = 0.25f;

    /// <summary>The mark on the only cell to which the hero can escape.</summary>
    public required Sprite free;

    readonly List<Sprite> _marks = [];

    /// <summary>Lays the violet veil over the room, with the free cell below the hero.</summary>
    public static StillRoom Make(Player hero)
    {
        Template template = Game.Of<Content>().Get<Template>("still-room");
        SceneObject made = template.Copy(null, hero.ThisGrid is { } cell ? new(cell.x, cell.y) : hero.Object.Position);
        StillRoom still = made.Need<StillRoom>();
        still.Raise(hero.Object);
        return still;
    }

    public override void Leave()
    {
        base.Leave();
        foreach (Sprite mark in _marks)
            mark.Object.IsOn = false;
    }

    protected override void Enabled()
    {
        base.Enabled();
        Object.GetAllInChildren(_marks);
        foreach (Sprite mark in _marks)
            mark.order = InFront + 1;
    }

    protected override void Update()
    {
        float breath = MathF.Sin((float)(Clock.RealTime / BreathSeconds % 1) * MathF.Tau);
        free.tint = free.tint.WithAlpha(FreeAlpha + FreeBreath * breath);
        base.Update();
    }
}
