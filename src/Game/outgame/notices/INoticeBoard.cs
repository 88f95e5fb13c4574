using System.Collections;

/// <summary>
/// News from those who make the game, told at an arrival in the camp. Whoever tells them adds itself to the game.
/// </summary>
public interface INoticeBoard
{
    /// <summary>It stays shut when the player wants no more today.</summary>
    IEnumerator Co_OpenAutomaticallyAndWaitUntilClosed();

    /// <summary>One after the other, while the hero goes his way.</summary>
    IEnumerator Co_ShowNoticesAndWaitUntilClosed();

    void Close();
}
