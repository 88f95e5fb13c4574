using System.Collections;

/// <summary>News from those who make the game. Whoever has the board adds itself to the game.</summary>
public interface INoticeBoard
{
    /// <summary>It stays shut when there is nothing to read, or when the player wants no more today.</summary>
    IEnumerator Co_OpenAutomaticallyAndWaitUntilClosed();

    void Close();
}
