using Engine;

/// <summary>
/// Stacks that a blessing gathers. Karma can double what is gained, begin with one more, and keep what would be lost.
/// </summary>
/// <param name="savedIn">
/// The blessing that remembers them, also when the game is closed. None for stacks that begin anew.
/// </param>
public sealed class StackCounter(Player hero, BlessInstance? savedIn = null)
{
    public int Count { get; private set; }

    /// <summary>
    /// Takes up what an earlier effect of the blessing, or an earlier session, has left. Players can write any number
    /// into the file.
    /// </summary>
    public void Restore(int most)
    {
        BlessInstance blessing = savedIn!; // Nobody takes up stacks that begin anew.
        Count = SavedIn(blessing, most);
        blessing.customStateValue = Count;
    }

    /// <summary>False if there was no room for more.</summary>
    public bool Gain(int most = int.MaxValue, int amount = 1) =>
        Count < most && Set((int)Math.Min((long)Count + RollGain(hero, Count < 1, amount), most));

    /// <summary>False if karma has kept them, or there were none.</summary>
    public bool Lose() => Count > 0 && !RollsRetention() && Clear();

    /// <summary>All stacks are used up, whatever karma says.</summary>
    public bool Clear() => Set(0);

    /// <summary>
    /// The stacks are over, but those that karma keeps wait in that blessing, also when the game is closed.
    /// </summary>
    public void StoreIn(BlessInstance blessing)
    {
        blessing.customStateValue = Lose() ? 0 : Count;
        Clear();
    }

    /// <summary>
    /// Begins with the stacks that wait in that blessing. False if there are none, or it has begun already.
    /// </summary>
    public bool TakeFrom(BlessInstance blessing, int most)
    {
        if (Count > 0 || SavedIn(blessing, most) is not (> 0 and var waiting))
            return false;
        blessing.customStateValue = 0;
        return Set(waiting);
    }

    /// <summary>How many stacks a gain of that many becomes.</summary>
    public static int RollGain(Player hero, bool isFirst, int amount = 1)
    {
        IChance chance = Game.Of<IChance>();
        if (chance.NextDouble() < hero.AttributeSystem.StackDoubleGainChance)
            amount *= 2;
        if (isFirst && chance.NextDouble() < hero.AttributeSystem.StackStartFromOneChance)
            amount++;
        return amount;
    }

    static int SavedIn(BlessInstance blessing, int most) =>
        blessing.customStateValue is > 0 and var saved ? (int)Math.Min(saved, most) : 0;

    bool RollsRetention() => Game.Of<IChance>().NextDouble() < hero.AttributeSystem.StackRetentionChance;

    bool Set(int count)
    {
        if (count == Count)
            return false;
        Count = count;
        if (savedIn is not null)
            savedIn.customStateValue = count;
        return true;
    }
}
