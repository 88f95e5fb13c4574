/// <summary>What limits how many runs a day has.</summary>
public sealed class StaminaRules
{
    public int atFirst = 50;

    /// <summary>Stamina grows back up to here. Food may lift it higher.</summary>
    public int most = 50;

    /// <summary>Up to here stamina grows back for a member of fullness.</summary>
    public int mostWithFullness = 80;
    public int secondsForOne = 300;

    /// <summary>What a run costs, times its reward multiplier.</summary>
    public int runCost = 10;
    public int highestMultiplier = 4;

    /// <summary>How many stages a player must have cleared before runs can have a reward multiplier.</summary>
    public int multipliersFromStage = 3;

    /// <summary>What a piece of chocolate gives.</summary>
    public int ofChocolate = 10;
}
