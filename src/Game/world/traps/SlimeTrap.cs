using Audio.SFX;
using Engine;

/// <summary>
/// Holds whoever steps on it for one move, which then ends where it began. With that move it is gone.
/// </summary>
public sealed class SlimeTrap : Trap
{
    /// <summary>The text that says what slime does. Whoever sticks there might think that it hurts.</summary>
    const string About = "trap.slime";

    CharacterMove? _held;

    /// <summary>It only costs a step, and keys lead through it, too.</summary>
    public override bool IsHarmless => true;

    /// <summary>All that were placed in play. Those that a room was built with stay.</summary>
    public static void ReleaseAllActivePooledInstances()
    {
        var all = new List<SlimeTrap>();
        Game.Current.Tree.Root.GetAllInChildren(all);
        foreach (SlimeTrap slime in all)
            if (slime.Object.Get<PoolKeyHolder>() is not null)
                slime.ReleaseToPool();
    }

    public void ReleaseToPool(RoomController? ownerRoom = null)
    {
        LetGo();
        ownerRoom?.UnregisterGridCover(this);
        Remove();
    }

    public override bool CanTrigger(Character? character) =>
        base.CanTrigger(character)
        && !(character is Player hero && hero.currentPlayerBlesses.HasBless(ItemIDType.SlimeNeutralizer));

    protected override void OnTrapTriggeredEnter(Character character)
    {
        LetGo();
        CharacterMove mover = character.MoveSystem;
        _held = mover;
        mover.IsSticky = true;
        mover.OnMoveStart += Break;
        Sfx.PlayAt(SfxId.World_Trap_Slime_Enter, Object.Position);
        if (character is Player)
            Game.Own<FirstNotes>().TellInFight(About, Game.Of<Texts>().Get(About));
    }

    protected override void OnTrapRuntimeReset() => LetGo();

    protected override void OnTrapDisabled() => LetGo();

    void Break(Character character, Grid cell)
    {
        Sfx.PlayAt(SfxId.World_Trap_Slime_Exit, Object.Position);
        // Or it would seem that nobody had heard the press.
        (character as Player)?.Bump(character.Direction);
        ReleaseToPool();
    }

    /// <summary>Stops listening. A character who was caught sticks all the same until he has tried to move.</summary>
    void LetGo()
    {
        if (_held is not null)
            _held.OnMoveStart -= Break;
        _held = null;
    }
}
