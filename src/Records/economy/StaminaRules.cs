/// <summary>What limits how many runs a day has.</summary>
public sealed class StaminaRules
{
    public int atFirst = 50;

    /// <summary>Stamina grows back up to here. Food may lift it higher.</summary>
    public int most = 50;

    /// <summary>Up to here stamina grows back for a member of fullness.</summary>
    public int mostWithFullness = 80;
    public int secondsForOne = 300;

    /// <summary>Of a run, times its reward multiplier.</summary>
    public int runCost = 10;
    public int highestMultiplier = 4;

    /// <summary>Before so many stages are cleared, all runs are simple ones.</summary>
    public int multipliersFromStage = 3;

    /// <summary>What one gives.</summary>
    public int ofChocolate = 10;
}
