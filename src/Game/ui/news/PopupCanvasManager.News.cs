using System.Collections;
using Engine;

/// <summary>Introduces what has just opened in the camp.</summary>
public sealed partial class PopupCanvasManager
{
    const float LongestNewsSeconds = 120;

    public required NewContentPopup newContent;

    public bool IsTutorialContentsOpenPopupOpen => newContent.IsActive;

    // Each returns false when there is nothing to introduce yet.
    public bool OpenTutorialMembershipContentsPopup() => newContent.Open(newContent.membership);

    public bool OpenTutorialPassContentsPopup() => newContent.Open(newContent.pass);

    public bool OpenTutorialAstraContentsPopup() => newContent.Open(newContent.astra);

    public bool OpenTutorialSpecialDungeonContentsPopup() => newContent.Open(newContent.specialDungeon);

    public bool OpenTutorialSecretMineContentsPopup() => newContent.Open(newContent.secretMine);

    public bool OpenTutorialStoneContentsPopup() => newContent.Open(newContent.stone);

    public bool OpenTutorialChallengeModeContentsPopup() => newContent.Open(newContent.challengeMode);

    public bool OpenTutorialChapter2ContentsPopup() => newContent.Open(newContent.chapter2);

    public bool OpenTutorialChallengeMode2ContentsPopup() => newContent.Open(newContent.challengeMode2);

    public void CloseTutorialContentsOpenPopup() => newContent.Close();

    /// <summary>Ends when the player has closed the news, or closes it itself after a long time.</summary>
    public IEnumerator Co_ReadNews()
    {
        yield return Wait.While(() => IsTutorialContentsOpenPopupOpen, LongestNewsSeconds);
        CloseTutorialContentsOpenPopup();
    }
}
