using Audio.SFX;
using Engine;

/// <summary>
/// Holds a character who steps on it for one move: that move ends where it began, and then the slime is gone.
/// </summary>
public sealed class SlimeTrap : Trap
{
    /// <summary>The text that says what slime does. A player might think that it hurts his hero.</summary>
    const string About = "trap.slime";

    /// <summary>From how many steps away the player reads it, before he is held.</summary>
    const int ToldWithin = 3;

    CharacterMove? _held;
    bool _isTold;

    /// <summary>Whoever falls while he is held leaves his body to the next one from the pool.</summary>
    Ref<Character> _caught;

    /// <summary>Slime costs only one step, so a hero who is sent somewhere may walk through it.</summary>
    public override bool IsHarmless => true;

    /// <summary>Removes all slime that was placed in play. What a room was built with stays.</summary>
    public static void ReleaseAllActivePooledInstances()
    {
        var all = new List<SlimeTrap>();
        Game.Current.Tree.Root.GetAllInChildren(all);
        foreach (SlimeTrap slime in all)
            if (slime.Object.Get<PoolKeyHolder>() is not null)
                slime.ReleaseToPool();
    }

    /// <param name="ownerRoom">Changes nothing: the slime knows its room.</param>
    public void ReleaseToPool(RoomController? ownerRoom = null) => Remove();

    public override bool CanTrigger(Character? character) =>
        base.CanTrigger(character)
        && !(character is Player hero && hero.currentPlayerBlesses.HasBless(ItemIDType.SlimeNeutralizer));

    protected override void Update()
    {
        if (
            _isTold
            || ThisGrid is not { } cell
            || GameManager.Instance.ActivePlayer is not { ThisGrid: { } stands } hero
            || stands.StepsTo(cell) > ToldWithin
            || !CanTrigger(hero)
        )
            return;
        _isTold = true;
        Tell(About, thisRenderer!.picture!); // Its file gives it both.
    }

    protected override void OnTrapTriggeredEnter(Character character)
    {
        LetGo();
        CharacterMove mover = character.MoveSystem;
        _held = mover;
        _caught = character;
        mover.IsSticky = true;
        mover.OnMoveStart += Break;
        Sfx.PlayAt(SfxId.World_Trap_Slime_Enter, Object.Position);
    }

    /// <summary>In the room before, there may have been no time to read it.</summary>
    protected override void OnTrapRuntimeReset() => _isTold = false;

    protected override void OnTrapDisabled() => LetGo();

    void Break(Character character, Grid cell)
    {
        // He may have been thrown out of it, and steps elsewhere now.
        if (_caught.Now is null || character.ThisGrid != ThisGrid && character.PrevGrid != ThisGrid)
        {
            LetGo();
            return;
        }
        Sfx.PlayAt(SfxId.World_Trap_Slime_Exit, Object.Position);
        // Without this it would look as if the key press had been ignored.
        (character as Player)?.Bump(character.Direction);
        ReleaseToPool();
    }

    /// <summary>
    /// Stops listening to the character who was caught. He still sticks until he has tried to move once.
    /// </summary>
    void LetGo()
    {
        if (_held is not null)
            _held.OnMoveStart -= Break;
        _held = null;
    }
}
