using System.Numerics;
using Engine;

/// <summary>
/// Remembers for a moment where on the screen each foe was. Until the hand has got there, the foe and the view may both
/// have moved, and the mouse is on floor that nobody meant.
/// </summary>
sealed class FoeTraces
{
    /// <summary>How many steps a foe may have got away from the click, or the hero would run across the room.</summary>
    const int FarthestSteps = 3;

    /// <summary>Where on the canvas a foe was seen, the oldest first.</summary>
    readonly Queue<(double At, Ref<Enemy> Foe, Area Look)> _traces = new();

    /// <summary>Call it in each step.</summary>
    public void Remember(Camera camera)
    {
        Clock clock = Game.Current.Clock;
        while (_traces.TryPeek(out var oldest) && clock.IsRealOver(oldest.At + HandSpeed.ReactionSeconds))
            _traces.Dequeue();
        if (GameManager.Instance.CurrentRoom is not { HasLivingEnemies: true, SpawnedEnemies: var foes })
            return;
        for (int i = 0; i < foes.Count; i++)
            if (RoomController.IsEnemyValidCombatTarget(foes[i]))
            {
                Area look = foes[i].Renderer.Bounds;
                _traces.Enqueue(
                    (clock.RealTime, foes[i], new(camera.ToCanvas(look.Least), look.Size * camera.UnitsPerCell))
                );
            }
    }

    public void Forget() => _traces.Clear();

    /// <summary>The living foe that was seen there last, if it is still near that cell; null for none.</summary>
    /// <param name="place">On the canvas.</param>
    public Enemy? Find(Vector2 place, Grid? clicked)
    {
        Enemy? found = null;
        foreach ((_, Ref<Enemy> trace, Area look) in _traces)
            if (
                look.Contains(place)
                && trace.Now is { IsDie: false, ThisGrid: { } stands } foe
                && clicked?.StepsTo(stands) <= FarthestSteps
            )
                found = foe;
        return found;
    }
}
