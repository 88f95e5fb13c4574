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

    internal void Show(ChallengeEntry chapter, int level)
    {
        IReadOnlyList<ModeRewards.Line> checkpoints = chapter.RewardsOn(level);
        int bestFloor = chapter.BestFloorOn(level),
            passed = checkpoints.Count(checkpoint => checkpoint.Floor <= bestFloor);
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
            chests.Object.Children[i].Need<Image>().picture = checkpoints[i].WasTaken ? open : shut;
            Text label = floors.Object.Children[i].Need<Text>();
            label.Show(checkpoints[i].Floor);
            label.color = checkpoints[i].Floor <= bestFloor ? reached : null;
        }
    }
}
