using System.Collections;

namespace Engine;

/// <summary>Resumes all routines of a game, in the order in which they were started.</summary>
public sealed class Routines(Game game)
{
    const int MostGaps = 32;

    readonly List<Routine?> _all = [];
    int _gaps;

    /// <summary>
    /// Begins a sequence, whose first stretch runs before this returns. Components begin theirs by
    /// <see cref="Component.Run"/>.
    /// </summary>
    /// <param name="owner">Left out, it belongs to no object.</param>
    public Routine Run(IEnumerator steps, Component? owner = null)
    {
        var routine = new Routine(this, steps, owner);
        owner?.Keep(routine);
        routine.Place = _all.Count;
        _all.Add(routine);
        routine.Stretch(game.Clock.Step);
        return routine;
    }

    internal void Step()
    {
        long step = game.Clock.Step;
        for (int i = 0, count = _all.Count; i < count; i++)
            if (_all[i] is { WaitsForEndOfStep: false } routine)
                routine.Step(step);
        if (_gaps > MostGaps && _gaps > _all.Count / 2)
            CloseGaps();
    }

    internal void EndStep()
    {
        for (int i = 0, count = _all.Count; i < count; i++)
            if (_all[i] is { WaitsForEndOfStep: true } routine)
                routine.Stretch(game.Clock.Step);
    }

    internal void Remove(Routine routine)
    {
        _all[routine.Place] = null;
        _gaps++;
        routine.Owner?.Forget(routine);
    }

    internal void StopAll()
    {
        foreach (Routine? routine in _all.ToArray())
            routine?.Stop();
    }

    void CloseGaps()
    {
        _all.RemoveAll(routine => routine is null);
        for (int i = 0; i < _all.Count; i++)
            _all[i]!.Place = i; // The empty places were taken out just above.
        _gaps = 0;
    }
}
