using System.Numerics;
using Engine;

/// <summary>
/// The cells through which a shot or a saw is about to come. Red runs ahead of it, so that a hero can leave each of
/// them in time, also the one right before the trap.
/// </summary>
/// <param name="way">One cell further on.</param>
/// <param name="speed">In units per second.</param>
/// <param name="first">The first cell that it can hit, counted from the one on which it sets out.</param>
/// <param name="last">The last one, where it stops if nothing stops it earlier.</param>
sealed class DangerPath(Grid from, Vector2Int way, float speed, int first, int last = int.MaxValue)
{
    /// <summary>
    /// From the first red until the cell is reached. A player needs half a second to see it and to press a key, and may
    /// just have begun to step there.
    /// </summary>
    const float WarningSeconds = 0.9f;

    /// <summary>
    /// The cells behind the first one turn red together with it, or a hero would flee along the way of what is coming.
    /// </summary>
    const float LongestWarningSeconds = 1.2f;
    const float HalfCell = 0.5f;

    readonly List<Ref<SceneObject>> _red = [];
    readonly float _cellLength = new Vector2(way.x, way.y).Length();
    readonly int _first = first;
    int _next = first;

    public void Redden(Vector2 place) => Redden(Vector2.Distance(place, new(from.x, from.y)));

    /// <summary>Marks the cells that will soon be reached. Called in each step.</summary>
    /// <param name="distance">How far it has come; negative before it sets out, as if it took a run-up.</param>
    public void Redden(float distance)
    {
        // Red must mean that it hurts.
        if (GameManager.Instance.ActivePlayer?.HasTrapImmunity() == true)
            return;
        for (; _next <= last; _next++)
        {
            float seconds = ((_next - HalfCell) * _cellLength - distance) / speed,
                passing = _cellLength / speed;
            if (seconds > (_next == _first ? WarningSeconds : LongestWarningSeconds) || CellAt(_next) is not { } cell)
                return;
            if (seconds > -passing)
                _red.Add(DangerArea.Show(cell, Math.Max(0, seconds), passing));
        }
    }

    /// <summary>Nothing comes, at least for now.</summary>
    public void Clear()
    {
        foreach (Ref<SceneObject> cell in _red)
            Pool.Return(cell.Now);
        _red.Clear();
        _next = _first;
    }

    /// <summary>Null behind the first thing that stops it.</summary>
    Grid? CellAt(int distance) =>
        GridRepository.Instance.GetGridAt(from.x + way.x * distance, from.y + way.y * distance)
            is { GridTile: not null, GridEntity: not GridFeature or TrapFireball } cell
            ? cell
            : null;
}
