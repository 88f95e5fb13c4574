using System.Globalization;
using System.Numerics;
using Engine;

/// <summary>Finds the things that a demo names.</summary>
sealed class DemoSight(Game game)
{
    /// <summary>
    /// "list/claim" is a "claim" somewhere below "list", "claim#3" the third one, and "claim*" one whose name begins
    /// with "claim". Null while there is no such object.
    /// </summary>
    public SceneObject? Find(string name)
    {
        SceneObject? found = game.Tree.Root;
        foreach (string part in name.Split('/'))
            found = found is null ? null : FindBelow(found, part);
        return found;
    }

    /// <summary>Where the thing lies on the canvas.</summary>
    public Area? AreaOf(string name)
    {
        game.Screens.Layout();
        return Find(name)?.Get<Box>()?.AreaOnCanvas;
    }

    /// <summary>
    /// The key for the hero's next step towards the thing, or null while there is no hero or no such thing. He
    /// approaches from below, since what he strikes away has to fly up to the boss.
    /// </summary>
    public Key? WayTo(string name)
    {
        if (Find(name) is not { } goal || GameManager.InstanceOrNone?.ActivePlayer is not { ThisGrid: { } cell } hero)
            return null;
        Vector2 way = goal.Position - hero.Object.Position;
        bool isInOtherColumn = MathF.Abs(way.X) > 0.5f;
        // Not below the thing yet: down, or out of its column first if it is in the way.
        if (way.Y < 0.5f && GridRepository.Instance.GetGridAt(cell.x, cell.y - 1) is { IsWalkable: true })
            return isInOtherColumn ? Key.S : Key.D;
        return !isInOtherColumn ? Key.W
            : way.X > 0 ? Key.D
            : Key.A;
    }

    static SceneObject? FindBelow(SceneObject around, string part)
    {
        string[] parts = part.Split('#');
        // Counted down with each object of that name.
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
