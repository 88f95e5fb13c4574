using Engine;

/// <summary>
/// Counts the stacks of a blessing. Karma can double a gain, add one to the first gain, and prevent a loss.
/// </summary>
/// <param name="savedIn">The blessing with which the count is saved. Null for stacks that aren't saved.</param>
public sealed class StackCounter(Player hero, BlessInstance? savedIn = null)
{
    public int Count { get; private set; }

    /// <summary>
    /// Goes on with the saved count. It is limited to <paramref name="most"/>, since players can edit the file.
    /// </summary>
    public void Restore(int most)
    {
        BlessInstance blessing = savedIn!; // Only called for stacks that are saved.
        Count = SavedIn(blessing, most);
        blessing.customStateValue = Count;
    }

    /// <summary>False if there was no room for more.</summary>
    public bool Gain(int most = int.MaxValue, int amount = 1) =>
        Count < most && Set((int)Math.Min((long)Count + RollGain(hero, Count < 1, amount), most));

    /// <summary>Loses all stacks. False if karma has kept them, or there were none.</summary>
    public bool Lose() => Count > 0 && !RollsRetention() && Clear();

    /// <summary>Uses up all stacks, whatever karma says. False if there were none.</summary>
    public bool Clear() => Set(0);

    /// <summary>
    /// Ends the stacks. If karma keeps them, they are saved with the blessing until <see cref="TakeFrom"/> is called.
    /// </summary>
    public void StoreIn(BlessInstance blessing)
    {
        blessing.customStateValue = Lose() ? 0 : Count;
        Clear();
    }

    /// <summary>
    /// Begins with the stacks that <see cref="StoreIn"/> has saved. False if there are none, or counting has already
    /// begun.
    /// </summary>
    public bool TakeFrom(BlessInstance blessing, int most)
    {
        if (Count > 0 || SavedIn(blessing, most) is not (> 0 and var waiting))
            return false;
        blessing.customStateValue = 0;
        return Set(waiting);
    }

    /// <summary>How many stacks a gain becomes once karma has had its say.</summary>
    public static int RollGain(Player hero, bool isFirst, int amount = 1)
    {
        IChance chance = Game.Of<IChance>();
        if (chance.NextDouble() < hero.AttributeSystem.Tuning.StackDoubleGainChance)
            amount *= 2;
        if (isFirst && chance.NextDouble() < hero.AttributeSystem.Tuning.StackStartFromOneChance)
            amount++;
        return amount;
    }

    static int SavedIn(BlessInstance blessing, int most) =>
        blessing.customStateValue is > 0 and var saved ? (int)Math.Min(saved, most) : 0;

    bool RollsRetention() => Game.Of<IChance>().NextDouble() < hero.AttributeSystem.Tuning.StackRetentionChance;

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
