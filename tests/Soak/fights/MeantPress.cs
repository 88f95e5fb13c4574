using System.Numerics;

/// <summary>One press of a player who knows what it is for, and what the game has made of it.</summary>
/// <param name="seen">The room on which he decided, as it was a moment before.</param>
/// <param name="from">Where he believed the hero to be.</param>
/// <param name="goal">The cell to step onto, to strike at or to go to.</param>
/// <param name="foe">Whom he means to strike; null for a thing or nobody.</param>
/// <param name="at">The real time at which it began.</param>
sealed class MeantPress(Wish wish, SeenRoom seen, Grid from, Grid goal, Enemy? foe, double at)
{
    public Wish Wish => wish;
    public SeenRoom Seen => seen;
    public Grid From => from;
    public Grid Goal => goal;
    public Enemy? Foe => foe;
    public double At => at;

    /// <summary>The real time at which it was let go; null while it is held.</summary>
    public double? EndedAt { get; set; }

    /// <summary>When the hero was free for the first time, and whether he could have done it then.</summary>
    public double? FreeAt { get; set; }
    public bool WasPossible { get; set; }

    /// <summary>Null until something has come of it, or too much time has passed.</summary>
    public Outcome? Outcome { get; set; }

    /// <summary>
    /// A blow has hit the hero although this press came in time to leave it, or since it has led him elsewhere.
    /// </summary>
    public bool WasHit { get; set; }

    /// <summary>Where in the world the mouse was; null for keys.</summary>
    public Vector2? Place { get; set; }

    /// <summary>What the hero has done, in words; empty for nothing.</summary>
    public string Deed { get; set; } = "";

    /// <summary>What the steering has told since it began, until the next press.</summary>
    public List<string> Told { get; } = [];

    /// <summary>The room when the press began, and when something had come of it.</summary>
    public SeenRoom? Before { get; set; }
    public SeenRoom? After { get; set; }

    /// <summary>Tells it with drawings of the room: as he saw it when he decided, and as it was.</summary>
    public string Tell()
    {
        const int Far = 3;
        SeenRoom[] rooms = [.. new[] { seen, Before, After }.OfType<SeenRoom>()];
        string[][] drawn = [.. rooms.Select(room => room.Draw(from, Far))];
        string who = foe is null ? "" : $" {foe.enemyType}",
            by = Place is { } clicked ? $"clicked at ({clicked.X:0.0}, {clicked.Y:0.0})" : "held";
        return $"{wish} {Outcome}{(WasHit ? " and hit" : "")}: "
            + $"from {from} to {goal}{who}, {by} for {EndedAt - at:0.00} s. "
            + $"{Deed}\n{string.Join("; ", Told)}\n"
            + string.Join("  ", rooms.Select(room => $"{room.At - at:0.00}".PadRight(drawn[0][0].Length)))
            + string.Concat(drawn[0].Select((_, row) => "\n" + string.Join("  ", drawn.Select(rows => rows[row]))));
    }
}

/// <summary>What a press is meant for.</summary>
enum Wish
{
    /// <summary>To strike what stands beside the hero.</summary>
    Strike,

    /// <summary>To step onto the next cell.</summary>
    Step,

    /// <summary>To leave the red.</summary>
    Flee,

    /// <summary>To go to a foe or a thing further away, by one click, and strike it.</summary>
    Go,
}

/// <summary>What the game has made of a press.</summary>
enum Outcome
{
    AsMeant,

    /// <summary>It wasn't possible any more, or the next press has replaced it, and nothing has come of it.</summary>
    InVain,

    /// <summary>The hero could have done it, and didn't.</summary>
    Nothing,

    /// <summary>A step that wasn't meant, or one into red that nobody could have seen.</summary>
    Astray,

    /// <summary>A step into the gap after the last foe has fallen, which costs nothing.</summary>
    AfterTheLast,

    /// <summary>A step that wasn't meant, but out of red that the player couldn't have seen yet.</summary>
    Saved,

    /// <summary>A blow at nobody.</summary>
    IntoTheAir,

    /// <summary>A blow in place of a step.</summary>
    BlowForStep,

    /// <summary>The player didn't know yet that the hero was elsewhere, since something else had gone wrong.</summary>
    Misled,
}
