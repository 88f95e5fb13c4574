using Engine;

/// <summary>Shown in place of the game when its content has mistakes. Needs a font and nothing else.</summary>
static class MistakeList
{
    public static void Show(IReadOnlyList<ContentMistake> mistakes, Window window, SpriteRenderer renderer, Fonts fonts)
    {
        using var game = new Game();
        game.Add(new Letters(fonts, renderer));
        // A mistake may quote a tag such as <b>, which must be shown and not applied.
        string list = string.Join(
            "\n",
            mistakes.Select(mistake => mistake.ToString().Replace("<", "<\u200B", StringComparison.Ordinal))
        );
        var screen = new SceneObject("mistakes");
        screen.Add(new Box { fill = Edges.Parse("40", null) });
        screen.Add<Canvas>();
        screen.Add(
            new Text
            {
                Value = $"<size=44>Mistakes in the content: {mistakes.Count}</size>\n\n{list}",
                align = Spot.Parse("top-left", null),
            }
        );
        screen.SetParent(game.Tree.Root);
        new GameLoop(window, renderer, game, new Input()).Run();
    }
}
