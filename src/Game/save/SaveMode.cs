/// <summary>Says which part is brought up to date before the save is written.</summary>
public enum SaveMode
{
    /// <summary>The run or the camp, but not the tutorial, which begins anew after a break.</summary>
    AutoRuntimeIfInRun = 0,
    RuntimeAlways = 1,

    /// <summary>No part, since only the account or a setting has changed.</summary>
    MetaOnly = 2,
}
