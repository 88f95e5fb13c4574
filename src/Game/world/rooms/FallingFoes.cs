using System.Collections;
using Engine;

/// <summary>
/// Enemies whose death was still being shown when the hero left the room. They go to the pool when it is over. One that
/// takes too long stays until the room is left again.
/// </summary>
sealed class FallingFoes(RoomController room)
{
    const float LongestFallSeconds = 2;

    List<Ref<Enemy>> _falling = [];

    public void Take(List<Ref<Enemy>> falling)
    {
        _falling = falling;
        if (falling.Count > 0 && room.IsActive)
            room.Run(Co_PutAway());
    }

    /// <param name="all">Also those whose death isn't over yet.</param>
    public void PutAway(bool all)
    {
        for (int i = _falling.Count - 1; i >= 0; i--)
        {
            if (_falling[i].Now is { IsDie: true } enemy)
            {
                if (!all && !enemy.IsDeathSequenceFinished)
                    continue;
                RoomFoes.PutAway(enemy);
            }
            _falling.RemoveAt(i);
        }
    }

    IEnumerator Co_PutAway()
    {
        double latest = room.Clock.RealTime + LongestFallSeconds;
        while (_falling.Count > 0 && !room.Clock.IsRealOver(latest))
        {
            PutAway(all: false);
            yield return null;
        }
    }
}
