using System.Numerics;
using Engine;

/// <summary>
/// Foes leave what they carry, as they do while an event asks for it: K lets all of them fall. H throws out what a
/// chest may hold, and M a heap of coins.
/// </summary>
public sealed class PlaygroundLoot : Tryout
{
    const int Heap = 50;

    public required LootTableMapping chest;
    public required Item coin;

    protected override void Created()
    {
        Enemy.EnableLootOnEnemyDeath = true;
        On("chest", Key.H, () => Throw(DataManager.Instance.LootDB.GetLootTable(chest.id).RollAndGetDrops()));
        On("heap", Key.M, () => Throw([.. Enumerable.Repeat(coin, Heap)]));
        On("beat", Key.K, () =>
        {
            var foes = new List<Enemy>();
            Object.GetAllInChildren(foes);
            foreach (Enemy foe in foes)
                foe.HealthSystem.ForceKill();
        });
    }

    void Throw(List<Item> items)
    {
        Chest box = Game.Scenes.Find<Chest>()!; // One stands in this room, and nobody can break it.
        var from = new Vector3(box.Object.Position, 0);
        for (int i = 0; i < items.Count; i++)
            ItemEntity.Drop(
                items[i],
                GameManager.Instance.CurrentRoom,
                from - Vector3.UnitY + LootSpread.Place(i, items.Count),
                "",
                from
            );
    }
}
