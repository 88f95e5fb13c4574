using System.Numerics;
using Audio.BGM;
using Engine;

/// <summary>A room for developers: whatever the plan names stands on its cells, and fights if it can.</summary>
public sealed class Playground : Component
{
    public required PlaygroundPlan plan;
    public required RoomLook look;
    public required Camera camera;

    public int Columns => plan.floor[0].Length;
    public int Rows => plan.floor.Length;

    protected override void Created()
    {
        Game.Drawing.Dark = plan.dark;
        Bgm.Raise(BgmEvent.EnterRoom, new(RoomType.CombatNoSecret, StageType.Prison));
        look.Lay(Columns, Rows);
        GridRepository cells = LayCells();
        camera.Object.LocalPosition = new((Columns - 1) / 2f, (Rows - 1) / 2f + 0.25f);
        for (int row = 0; row < Rows; row++)
            for (int x = 0; x < Columns; x++)
                if (plan.legend.TryGetValue(plan.floor[row][x].ToString(), out Template? thing))
                    thing.Copy(Object, new(x, Rows - 1 - row)).Get<Character>()?.Initialize(cells.GetGridAt(x, Rows - 1 - row));
    }

    /// <summary>Characters stand on cells.</summary>
    GridRepository LayCells()
    {
        var cells = new GridRepository();
        Game.Add(cells);
        cells.Initialize(new Grid?[Columns, Rows]);
        var floor = new SceneObject("Floor", Object);
        for (int x = 0; x < Columns; x++)
            for (int y = 0; y < Rows; y++) floor.Add(new Floor()).Initialize(cells.GetGridAt(x, y));
        return cells;
    }
}
