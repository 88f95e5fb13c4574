using Engine;

/// <summary>A line of <see cref="PurseScreen"/>.</summary>
public sealed class PurseRow : Component
{
    public required Text device,
        server;

    /// <summary>As the server names it.</summary>
    public string what = "";
}
