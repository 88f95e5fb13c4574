/*
 * Keeps attack stacks that grow on entering a room and break on damage. The two handlers share
 * _wasDamagedThisFloor: Break sets it, and RoomEntered checks it before rolling for a stack, then
 * clears it for the room just entered.
 */
using Audio.SFX;

public sealed class GlassTomeBuff : BlessBuff
{
    public required float attackPerStack;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveGlassTomeEffect(player, instance, this);
}

/// <summary>
/// Each room that the hero leaves without being hurt may make him stronger. The first hit takes all of it away.
/// </summary>
public sealed class ActiveGlassTomeEffect(Player player, BlessInstance instance, GlassTomeBuff buff)
    : BlessingEffect(player, instance)
{
    const int MostSaved = 9999;

    readonly StackCounter _stacks = new(player, instance);
    float _currentChance;
    bool _wasDamagedThisFloor;

    protected override void Begin()
    {
        _stacks.Restore(MostSaved);
        OnDamaged(Break);
        OnRoomEnter(RoomEntered);
        // Needed here for the restored stacks, because RecalculateStats only updates the chance
        // and leaves the stat alone.
        Apply();
    }

    protected override void RecalculateStats() => _currentChance = ValueOf(BlessTag.Chance);

    void RoomEntered()
    {
        if (!_wasDamagedThisFloor && Rolls(_currentChance) && _stacks.Gain(MostSaved))
        {
            Apply();
            Sfx.PlayAt(SfxId.Blessing_GlassTome_StackGain, CellPlace);
            FlashIcon();
        }
        _wasDamagedThisFloor = false;
    }

    void Break(DamageInfo blow)
    {
        // Set even when there are no stacks to lose, since the hit must still rule out a gain at
        // the next room.
        _wasDamagedThisFloor = true;
        if (!_stacks.Lose())
            return;
        Apply();
        Sfx.PlayAt(SfxId.Blessing_GlassTome_StackBreak, CellPlace);
    }

    void Apply() => SetStat(StatType.Attack, ModifierType.Percent, buff.attackPerStack * _stacks.Count);
}
