using System.Collections;

/// <summary>Shows news at an arrival in the camp. A game without it shows none.</summary>
public interface INoticeBoard
{
    /// <summary>The board stays shut when the player wants no more today.</summary>
    IEnumerator Co_OpenAutomaticallyAndWaitUntilClosed();

    /// <summary>Shows one notice after the other, while the hero goes his way.</summary>
    IEnumerator Co_ShowNoticesAndWaitUntilClosed();

    void Close();
}
