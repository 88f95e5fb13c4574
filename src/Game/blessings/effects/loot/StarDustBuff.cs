/*
 * Drops one star dust item into a room after a delay. Entering a room, or resuming in it, starts
 * Co_Spawn with that room, and the coroutine checks after its wait that the hero is still there.
 * RecalculateStats keeps the duration that the dust carries, read at the moment of the drop.
 */
using System.Collections;
using Engine;

public sealed class StarDustBuff : BlessBuff
{
    public required StarDustItem dust;
    public required float secondsToFall;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveStarDustEffect(player, instance, this);
}

/// <summary>Some time after the hero has entered a room, star dust falls into it.</summary>
public sealed class ActiveStarDustEffect(Player player, BlessInstance instance, StarDustBuff buff)
    : BlessingEffect(player, instance)
{
    float _currentDuration;
    Routine? _coming;

    protected override void Begin() =>
        OnRoomEnter(
            () =>
            {
                // Stops the wait begun for an earlier room, so that one countdown runs at a time.
                _coming?.Stop();
                _coming = Run(Co_Spawn(GameManager.Instance.CurrentRoom));
            },
            alsoResumed: true
        );

    protected override void RecalculateStats() => _currentDuration = ValueOf(BlessTag.Time);

    IEnumerator Co_Spawn(RoomController? entered)
    {
        yield return Wait.Seconds(BlessingTimeHelper.GetScaledDuration(buff.secondsToFall));
        // The room may have been left or ended during the wait, or have no free cell. Then no dust
        // falls for this visit.
        if (
            entered is not { IsAlive: true }
            || GameManager.Instance.CurrentRoom != entered
            || PickFreeCell(entered) is not { } cell
        )
            yield break;
        // A copy, since all star dust shares one record.
        ItemEntity.Drop(buff.dust.For(_currentDuration), entered, cell.vector3Pos, "");
        FlashIcon();
    }
}
