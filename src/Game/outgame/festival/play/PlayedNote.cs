using System.Collections.Immutable;
using System.Numerics;

/// <summary>What a note needs in this play, and what the player has done to it so far.</summary>
sealed class PlayedNote(NoteKind kind, ImmutableArray<SongStrike> strikes)
{
    /// <summary>A bit for each strike that was made.</summary>
    int _made;

    public NoteKind Kind => kind;
    public ImmutableArray<SongStrike> Strikes => strikes;

    /// <summary>After the first strike it waits beside the hero for the next.</summary>
    public bool Waits { get; } = strikes[^1].Beat > strikes[0].Beat;

    /// <summary>The player struck another lane when this note was due, so it can't be struck any more.</summary>
    public bool IsSpoiled { get; set; }

    /// <summary>When the first strike was made; null before it.</summary>
    public double? FirstStruck { get; private set; }

    /// <summary>Whether all strikes so far were perfect.</summary>
    public bool IsPerfect { get; private set; } = true;
    public bool IsDone => BitOperations.PopCount((uint)_made) == strikes.Length;

    /// <summary>The strike that is due next; the last one when none is.</summary>
    public SongStrike Next => strikes[Math.Min(BitOperations.PopCount((uint)_made), strikes.Length - 1)];

    public bool IsOn(MoonCollectDirection lane)
    {
        foreach (SongStrike strike in strikes)
            if (strike.Lane == lane)
                return true;
        return false;
    }

    /// <summary>Whether no strike along this lane is missing any more.</summary>
    public bool IsDoneOn(MoonCollectDirection lane) => Missing(lane) is null;

    /// <returns>False if no strike along this lane is missing any more.</returns>
    public bool TryStrike(MoonCollectDirection lane, double time, bool isPerfect)
    {
        if (Missing(lane) is not { } strike)
            return false;
        _made |= 1 << strike;
        FirstStruck ??= time;
        IsPerfect &= isPerfect;
        return true;
    }

    int? Missing(MoonCollectDirection lane)
    {
        for (int i = 0; i < strikes.Length; i++)
            if (strikes[i].Lane == lane && (_made & 1 << i) == 0)
                return i;
        return null;
    }
}
