using System.Collections;
using Engine;

/// <summary>Other enemies appear where this one dies. The room can't be cleared before they are there.</summary>
public sealed class Offspring : Component, IChecked
{
    const int CellsAround = 8;

    public required EnemyType kind;
    public int count = 1;

    /// <summary>Their body, if it isn't that of their kind, such as a smaller one.</summary>
    public Template? body;
    public float afterSeconds = 0.2f;

    /// <summary>They appear on its own cell; otherwise on some of the cells around it.</summary>
    public bool onItsCell;
    public float dazedSeconds = Summoning.DazedSeconds,
        invulnerableSeconds;

    /// <summary>Set to keep them from appearing in this life.</summary>
    public bool IsSuppressed { get; set; }

    public void Check(ContentCheck check) => check.That(kind != EnemyType.Total, kind);

    protected override void Disabled() => IsSuppressed = false;

    /// <summary>Must be called while the enemy still stands on its cell.</summary>
    internal void Begin(Enemy fallen)
    {
        if (IsSuppressed || fallen.ThisGrid is not { } cell)
            return;
        var coming = new Summoning(fallen, count, kind.ToString());
        coming.Run(Co_Come(coming, fallen, cell));
    }

    IEnumerator Co_Come(Summoning coming, Enemy fallen, Grid cell)
    {
        Ref<Enemy> dying = fallen;
        string key = fallen.LootObjectKey;
        yield return Wait.Seconds(afterSeconds);
        dying.Now?.TryPlaySkillSound();
        List<Grid> places = onItsCell ? [cell] : FreeCells.Around(cell, CellsAround, farthest: 1);
        Game.Of<IChance>().Shuffle(places);
        coming.PlaceAll(
            kind,
            places.Take(count),
            dazedSeconds,
            enemy =>
            {
                enemy.SetLootObjectKey(key);
                if (invulnerableSeconds > 0)
                    enemy.HealthSystem.ApplyImmortal(invulnerableSeconds);
            },
            body
        );
    }
}
