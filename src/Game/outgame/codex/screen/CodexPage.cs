using Engine;

/// <summary>A page of the codex, <see cref="BlessDictionaryPopupUI"/>.</summary>
public abstract class CodexPage : Component
{
    public required Rows rows;

    /// <summary>How many of the things on the page the player has found.</summary>
    public abstract (int Found, int All) Count { get; }

    /// <summary>Whether its bookmark has a dot.</summary>
    public abstract bool HasNews { get; }

    /// <summary>Puts everything in order. Called when the book is opened.</summary>
    public abstract void Lay();

    /// <summary>Learns what other devices have found. After a failure the page stays as it is.</summary>
    public abstract Task Read();

    /// <summary>Called when the player turns to the page.</summary>
    public virtual void MarkSeen() { }
}
