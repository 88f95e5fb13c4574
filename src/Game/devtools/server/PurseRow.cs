using Engine;

/// <summary>A line of <see cref="PurseScreen"/>.</summary>
public sealed class PurseRow : Component
{
    public required Text device,
        server;

    /// <summary>The currency's name in the server's answers.</summary>
    public string what = "";
}
