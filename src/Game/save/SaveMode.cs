/// <summary>What is brought up to date before the save is written.</summary>
public enum SaveMode
{
    /// <summary>The run or the camp, but not a tutorial that can still be begun anew.</summary>
    AutoRuntimeIfInRun = 0,
    RuntimeAlways = 1,

    /// <summary>Nothing: only the account or a setting has changed.</summary>
    MetaOnly = 2,
}
