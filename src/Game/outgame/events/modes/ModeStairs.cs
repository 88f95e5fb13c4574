using System.Numerics;
using Engine;

/// <summary>
/// The stairs in the picture of the challenge. Each landing stands for a checkpoint and has a chest, and the hero
/// stands as high as he ever came.
/// </summary>
public sealed class ModeStairs : Component
{
    /// <summary>The chests and their labels, in the order of the floors.</summary>
    public required Box chests,
        floors;

    public required Box window,
        hero;
    public required Picture shut,
        open;
    public Color reached = Color.Parse("#ffc63d");

    /// <summary>The way from one landing to the next.</summary>
    public Vector2 step = new(246.9f, -22.3f);

    /// <param name="bestFloor">0 for none.</param>
    /// <param name="claimedThrough">Chests up to this floor are empty.</param>
    public void Show(IReadOnlyList<int> checkpoints, int bestFloor, int claimedThrough)
    {
        int passed = checkpoints.Count(floor => floor <= bestFloor);
        // Before the first landing and after the last one, the hero must still be inside the window as a whole.
        float half = hero.size.X / 2,
            start = hero.at.Offset.X;
        hero.Shift = step * Math.Clamp(passed, (half - start) / step.X, (window.size.X - half - start) / step.X);
        for (int i = 0; i < floors.Object.Children.Count; i++)
        {
            bool isThere = i < checkpoints.Count;
            chests.Object.Children[i].IsOn = isThere;
            floors.Object.Children[i].IsOn = isThere;
            if (!isThere)
                continue;
            chests.Object.Children[i].Need<Image>().picture = checkpoints[i] <= claimedThrough ? open : shut;
            Text label = floors.Object.Children[i].Need<Text>();
            label.Value = $"{checkpoints[i]}";
            label.color = checkpoints[i] <= bestFloor ? reached : null;
        }
    }
}
