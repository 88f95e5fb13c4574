/// <summary>How the last run through the gate ended, for those who talk about it.</summary>
public sealed class LastRunSave
{
    /// <summary>Null until such a run has ended.</summary>
    public CampaignStageRoute? route;

    /// <summary>How many were won in a row, up to this one.</summary>
    public int wins;
    public bool isGivenUp;

    /// <summary>The floor on which the hero fell, counted from 1; 0 when he didn't.</summary>
    public int fellOn;

    /// <summary>The floor on which he fell in the run before, if it was in the same stage; otherwise 0.</summary>
    public int fellOnBefore;

    /// <summary>The boss to whom he fell, by the name of his record; empty for none.</summary>
    public string boss = "";

    /// <summary>How many runs in a row this boss has ended.</summary>
    public int bossFalls;
}
