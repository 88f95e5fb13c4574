using System.Reflection;

/// <summary>
/// What the game is called. It stands in content/texts/title.json, and the build writes it into the program, which
/// needs it before it has read anything.
/// </summary>
static class GameName
{
    public static string Value { get; } =
        typeof(GameName).Assembly.GetCustomAttribute<AssemblyProductAttribute>()!.Product; // Given in Desktop.csproj.

    /// <summary>The name as systems and folders have it: "ten-lamps-down".</summary>
    public static string Id { get; } = string.Join('-', Value.ToLowerInvariant().Split(' '));
}
