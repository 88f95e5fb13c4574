/// <summary>What somebody knows of the player who comes to him. <see cref="Guest"/> says how.</summary>
public enum GuestFact
{
    /// <summary>How often he has been here before.</summary>
    Visits,

    /// <summary>Since his last visit; 0 on the same day, and for somebody new.</summary>
    DaysAway,

    /// <summary>The hour on his own clock, from 0 to 23.</summary>
    Hour,

    /// <summary>All runs through the gate that he has begun.</summary>
    Runs,

    /// <summary>How many of them he has won in a row. 0 when he hasn't won the last one.</summary>
    Wins,

    /// <summary>1 when he has given up his last run.</summary>
    GaveUp,

    /// <summary>The floor on which his last run ended; 0 when he has won it or given it up.</summary>
    FellOn,

    /// <summary>How many floors farther that was than in the run before, if both led through the same stage.</summary>
    Farther,

    /// <summary>
    /// How many runs in a row the same boss has ended. During a run it is 0 unless that boss waits at its end. The
    /// line can name him: "{0}".
    /// </summary>
    BossFalls,
    Karma,
    Gold,
    Keys,
    Pickaxes,

    /// <summary>In percent.</summary>
    Health,

    /// <summary>Counted from 1; 0 in the camp.</summary>
    Floor,

    /// <summary>How many floors he has left behind the one on which he fell last time in the same stage.</summary>
    PastFall,

    /// <summary>1 when the boss waits on the next floor.</summary>
    BossNext,
}
