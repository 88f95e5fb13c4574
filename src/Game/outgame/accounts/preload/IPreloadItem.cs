namespace OutGame.Boot;

/// <summary>One thing that is asked of the server before the camp wants it.</summary>
public interface IPreloadItem
{
    /// <summary>The key of what the title says meanwhile.</summary>
    string Name { get; }

    /// <summary>Without a required item nobody should play.</summary>
    bool IsRequired { get; }

    /// <summary>An exception means that the item didn't come.</summary>
    Task RunAsync();
}
