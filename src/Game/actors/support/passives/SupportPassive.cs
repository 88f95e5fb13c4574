/// <summary>What a hero who rests lends to the one who fights. It grows with his own breakthroughs.</summary>
[Folder("supports", Many = true)]
public abstract class SupportPassive : ContentRecord, IChecked
{
    public required PlayerType hero;

    /// <summary>The value at each breakthrough from 0 on, as players read it.</summary>
    public required float[] valuesByLevel;

    public void Check(ContentCheck check)
    {
        const int Most = HeroPrices.MostBreakthroughs;
        if (valuesByLevel.Length != Most + 1)
            check.Mistake($"a support has a value for each level from 0 to {Most}", nameof(valuesByLevel));
    }
}

/// <summary>A passive that does something, and isn't a stat alone.</summary>
public abstract class ActingSupportPassive : SupportPassive
{
    public abstract ISupportPassiveRuntimeEffect Begin(Player owner, float value);
}

/// <summary>Acts from when it is made.</summary>
public interface ISupportPassiveRuntimeEffect
{
    /// <summary>Takes back all that it has begun.</summary>
    void CleanUp();
}
