/// <summary>What limits how many runs a day has.</summary>
public sealed class StaminaRules
{
    public int atFirst = 50;

    /// <summary>Stamina grows back up to here. Food may lift it higher.</summary>
    public int most = 50;

    /// <summary>Up to here stamina grows back for a member of fullness.</summary>
    public int mostWithFullness = 80;
    public int secondsForOne = 300;

    public int runCost = 10;

    /// <summary>What a player may stake on a run, the lowest first.</summary>
    public List<Stake> stakes = [new()];

    /// <summary>What a piece of chocolate gives.</summary>
    public int ofChocolate = 10;

    public int PriceOf(int multiplier) => runCost * Math.Max(1, multiplier);

    /// <summary>The multiplier that counts of what a device asks for.</summary>
    public int Limit(int multiplier) => Math.Clamp(multiplier, 1, stakes[^1].times);

    /// <summary>What this multiplier needs. Between two stakes the higher one counts.</summary>
    public Stake StakeFor(int multiplier) => stakes.Find(stake => stake.times >= multiplier) ?? stakes[^1];
}
