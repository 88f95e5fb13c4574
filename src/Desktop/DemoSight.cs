using System.Globalization;
using System.Numerics;
using Engine;

/// <summary>Finds what a demo speaks of.</summary>
sealed class DemoSight(Game game)
{
    /// <summary>
    /// "list/claim" is the claim below a list, "claim#3" the third one, and "claim*" any whose name begins so. Null
    /// while it isn't there.
    /// </summary>
    public SceneObject? Find(string name)
    {
        SceneObject? found = game.Tree.Root;
        foreach (string part in name.Split('/'))
            found = found is null ? null : FindBelow(found, part);
        return found;
    }

    /// <summary>On the canvas.</summary>
    public Area? AreaOf(string name)
    {
        game.Screens.Layout();
        return Find(name)?.Get<Box>()?.AreaOnCanvas;
    }

    /// <summary>
    /// The key that leads the hero there. He comes from below, so that what flies off under his blow flies up to the
    /// boss. Null while one of them isn't there.
    /// </summary>
    public Key? WayTo(string name)
    {
        if (Find(name) is not { } goal || GameManager.InstanceOrNone?.ActivePlayer is not { ThisGrid: { } cell } hero)
            return null;
        Vector2 way = goal.Position - hero.Object.Position;
        bool isInOtherColumn = MathF.Abs(way.X) > 0.5f;
        if (way.Y < 0.5f && GridRepository.Instance.GetGridAt(cell.x, cell.y - 1) is { IsWalkable: true })
            return isInOtherColumn ? Key.S : Key.D;
        return !isInOtherColumn ? Key.W
            : way.X > 0 ? Key.D
            : Key.A;
    }

    static SceneObject? FindBelow(SceneObject around, string part)
    {
        string[] parts = part.Split('#');
        int left =
            parts.Length == 2 && int.TryParse(parts[1], CultureInfo.InvariantCulture, out int number) ? number : 1;
        string name = parts[0].TrimEnd('*');
        bool isBeginning = part.Contains('*');
        return around.FindBelow(
            child =>
                (isBeginning ? child.Name.StartsWith(name, StringComparison.Ordinal) : child.Name == name)
                && --left == 0,
            alsoInactive: false
        );
    }
}
