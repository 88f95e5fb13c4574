using System.Collections;
using Engine;

/// <summary>A boss who brings crystals with her.</summary>
public sealed class EnemyArchbishop : PatternBoss
{
    public required Template zeolitePrefab;
    public Vector2Int[] zeoliteOffsets = [new(-5, 1), new(5, 1), new(-5, -3), new(5, -3)];

    readonly List<Ref<Zeolite>> _spawned = [];

    public override bool Initialize(Grid? newGrid)
    {
        if (!base.Initialize(newGrid))
            return false;
        Run(Co_PlaceCrystals());
        return true;
    }

    IEnumerator Co_PlaceCrystals()
    {
        foreach (Ref<Zeolite> old in _spawned)
            old.Now?.Despawn();
        _spawned.Clear();
        // In the next step the hero is in her room. The crystals belong to that room and go when he leaves it.
        yield return null;
        RoomController? room = GameManager.Instance.CurrentRoom;
        PlayBossPatternSfx("Archbishop.zeolite.summon");
        if (ThisGrid is not { } own)
            yield break;
        foreach (Vector2Int offset in zeoliteOffsets)
        {
            if (
                GridRepository.Instance.GetGridAt(own.pos + offset) is not { GridTile: not null } cell
                || cell.HasMainObject()
            )
                continue;
            var crystal = Pool.Get(zeolitePrefab, PlaceOf(cell)).Need<Zeolite>();
            crystal.Initialize(cell);
            room?.RegisterGridFeature(crystal);
            _spawned.Add(crystal);
        }
    }
}
