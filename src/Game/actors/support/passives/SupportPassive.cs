/// <summary>What a hero gives to another one as a support. It grows with the supporter's own breakthroughs.</summary>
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

/// <summary>A support that does more than change a stat.</summary>
public abstract class ActingSupportPassive : SupportPassive
{
    public abstract ISupportPassiveRuntimeEffect Begin(Player owner, float value);
}

/// <summary>Acts from the moment when it is made until <see cref="CleanUp"/>.</summary>
public interface ISupportPassiveRuntimeEffect
{
    /// <summary>Takes back all that it has begun.</summary>
    void CleanUp();
}
