using System.Numerics;
using Engine;

/// <summary>Marks on the floor along the path of a shot. They light up before it comes.</summary>
public sealed class TrapLane : Component
{
    public required Picture asleep,
        ready;
    public int order = 1;

    readonly List<Sprite> _marks = [];

    /// <summary>Lays the marks, up to the first thing that stops the shot.</summary>
    public void Lay(Grid? from, Vector3 way, int cells)
    {
        if (from is null)
            return;
        for (int i = 1; i <= cells; i++)
        {
            Grid? cell = GridRepository.Instance.GetGridAt(from.x + (int)way.X * i, from.y + (int)way.Y * i);
            if (cell?.GridTile is null || cell.GridEntity is GridFeature { FeatureBreakType: BreakType.UnBreakable })
                break;
            var mark = new SceneObject("Mark", Object) { Position = new(cell.x, cell.y), LocalAngle = Angles.Of(way) };
            _marks.Add(
                mark.Add(
                    new Sprite
                    {
                        picture = asleep,
                        centred = true,
                        order = order,
                    }
                )
            );
        }
    }

    public void Light(bool isLit)
    {
        foreach (Sprite mark in _marks)
            mark.picture = isLit ? ready : asleep;
    }
}
