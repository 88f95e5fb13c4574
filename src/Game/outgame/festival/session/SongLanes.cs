using System.Numerics;
using Engine;

/// <summary>Where the four lanes begin and where they meet.</summary>
sealed class SongLanes
{
    readonly MoonCollectLaneSpawner[] _spawners;
    readonly Vector2[] _begins = new Vector2[4];

    public SongLanes(SceneObject map)
    {
        SceneObject centre = map.Find("ModeAnchors/PlayerCenter")
            ?? throw new InvalidOperationException("맵에 ModeAnchors/PlayerCenter가 없습니다.");
        Centre = Inside(map, centre);
        var found = new List<MoonCollectLaneSpawner>();
        map.GetAllInChildren(found, alsoInactive: true);
        _spawners = [.. found];
        foreach (MoonCollectLaneSpawner spawner in _spawners)
            _begins[(int)spawner.direction] = Inside(map, spawner.Object);
    }

    /// <summary>The hero's cell.</summary>
    public Vector2 Centre { get; }

    /// <exception cref="InvalidOperationException">
    /// A lane is missing, is there twice, or hasn't as many cells as the chart wants.
    /// </exception>
    public void Check(int cells)
    {
        int seen = 0;
        foreach (MoonCollectLaneSpawner spawner in _spawners)
        {
            int lane = 1 << (int)spawner.direction;
            if ((seen & lane) != 0 || spawner.cellsToCenter != cells)
                throw new InvalidOperationException("방향별 소환기와 채보의 접근 칸 수가 맞지 않습니다.");
            seen |= lane;
        }
        if (seen != 0b1111)
            throw new InvalidOperationException("네 방향 소환기가 모두 필요합니다.");
    }

    /// <param name="left">How many cells are still between the foe and the hero.</param>
    public Vector2 At(MoonCollectDirection lane, float left, int cells) =>
        Vector2.Lerp(Centre, _begins[(int)lane], left / cells);

    public Vector2 WayOf(MoonCollectDirection lane) => Vector2.Normalize(_begins[(int)lane] - Centre);

    static Vector2 Inside(SceneObject map, SceneObject at)
    {
        Vector2 place = default;
        for (SceneObject part = at; part != map; part = part.Parent!) // It was found in the map.
            place = Vector2.Transform(place, part.ToParent);
        return place;
    }
}
