using System.Collections;
using Engine;

/// <summary>Others come out of it when it falls. The room isn't clear before they stand.</summary>
public sealed class Offspring : Component
{
    const int CellsAround = 8;

    public required EnemyType kind;
    public int count = 1;
    public float afterSeconds = 0.2f;

    /// <summary>The offspring come on its own cell, or else on some of those around it.</summary>
    public bool onItsCell;
    public float dazedSeconds = Summoning.DazedSeconds,
        invulnerableSeconds;

    /// <summary>In this life no offspring comes.</summary>
    public bool IsSuppressed { get; set; }

    protected override void Disabled() => IsSuppressed = false;

    /// <summary>While it still stands on its cell.</summary>
    internal void Begin(Enemy fallen)
    {
        if (IsSuppressed || fallen.ThisGrid is not { } cell)
            return;
        var coming = new Summoning(fallen, count, kind.ToString());
        coming.Run(Co_Come(coming, fallen, cell));
    }

    IEnumerator Co_Come(Summoning coming, Enemy fallen, Grid cell)
    {
        yield return afterSeconds > 0 ? Wait.Seconds(afterSeconds) : null;
        fallen.TryPlaySkillSound();
        List<Grid> places = onItsCell ? [cell] : FreeCells.Around(cell, CellsAround, farthest: 1);
        Game.Of<IChance>().Shuffle(places);
        coming.PlaceAll(kind, places.Take(count), dazedSeconds, enemy =>
        {
            if (invulnerableSeconds > 0)
                enemy.HealthSystem.ApplyImmortal(invulnerableSeconds);
        });
    }
}
