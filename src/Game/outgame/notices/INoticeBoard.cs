using System.Collections;

/// <summary>
/// News from those who make the game, told at an arrival in the camp. Whoever tells them adds itself to the game.
/// </summary>
public interface INoticeBoard
{
    /// <summary>The board stays shut when the player wants no more today.</summary>
    IEnumerator Co_OpenAutomaticallyAndWaitUntilClosed();

    /// <summary>Shows one notice after the other, while the hero goes his way.</summary>
    IEnumerator Co_ShowNoticesAndWaitUntilClosed();

    void Close();
}
