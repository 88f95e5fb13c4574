using Engine;

/// <summary>Everything that fills the canvas, so that a new screen needs no line in any test.</summary>
public static class EveryScreen
{
    public static List<string> Find()
    {
        using GameDriver driver = GameDriver.Start("dim");
        return
        [
            .. driver
                .Content.All<Template>()
                .Where(one => one.Make().Object.Get<Box>()?.fill == new Edges(0, 0, 0, 0))
                .Select(one => one.Name)
                .Order(StringComparer.Ordinal),
        ];
    }

    public static IEnumerable<string> FindForPlayers() => Find().Except(ForDevelopers);

    /// <summary>The screens of the playground and of the developer panel.</summary>
    static IEnumerable<string> ForDevelopers =>
        new[] { "playground", "cheats" }.SelectMany(folder =>
            Directory
                .GetFiles(Path.Combine(GameDriver.SharedContent.Folder, "screens", folder))
                .Select(static file => Path.GetFileNameWithoutExtension(file))
        );
}
