namespace OutGame.Boot;

/// <summary>One thing that is asked of the server before the camp wants it.</summary>
public interface IPreloadItem
{
    /// <summary>
    /// The key of a text that says what is being done. It is told only of required items, since nobody waits for the
    /// others.
    /// </summary>
    string Name { get; }

    /// <summary>Nobody should play before the required items are there.</summary>
    bool IsRequired { get; }

    /// <summary>An exception means that the item didn't come.</summary>
    Task RunAsync();
}
