/*
 * Replays the opening in an endless loop that begins with the component, one round after the
 * other.
 */
using System.Collections;
using Engine;

/// <summary>Plays the opening as a new player sees it, again and again.</summary>
public sealed class FirstHeroTryout : Component
{
    public required FirstCharacterSelectPopupController opening;

    protected override void Started() => Run(Co_Play());

    IEnumerator Co_Play()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        while (true)
        {
            // Both marks are cleared in each round before the opening is shown, so that one set
            // during the last round doesn't carry over.
            save.Server.tutorialDone = false;
            save.Local.initialCharacterSelected = false;
            opening.Open(PlayerType.Warrior);
            yield return opening.RunOpeningSequence();
            yield return null;
        }
    }
}
