/*
 * Listens for the hero entering a secret room, then draws an amount of gold, adds it to the items
 * and tells the gain, with the amount setting the pitch of the sound.
 */
using Engine;

public sealed class ExplorersFoundBuff : GatheringBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveExplorersFoundEffect(player, instance, this);
}

/// <summary>The hero finds gold in every secret room.</summary>
public sealed class ActiveExplorersFoundEffect(Player player, BlessInstance instance, ExplorersFoundBuff buff)
    : GatheringEffect<ExplorersFoundBuff>(player, instance, buff)
{
    int _maxGold;

    protected override void Begin()
    {
        EventManager events = EventManager.Instance;
        Listen(() => events.OnSecretRoomEntered += Find, () => events.OnSecretRoomEntered -= Find);
    }

    protected override void RecalculateStats() => _maxGold = CountOf(BlessTag.Scale);

    void Find()
    {
        // A _maxGold of 10 passes 5 and 11; at 1, the half would be 0, so the lower bound is
        // raised to 1.
        int found = Game.Of<IChance>().Next(Math.Max(1, _maxGold / 2), _maxGold + 1);
        ItemManager.Instance.AddGold(found);
        TellGain(found);
    }
}
