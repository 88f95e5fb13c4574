using System.Collections;
using Engine;

/// <summary>What the camp has to offer from now on.</summary>
public sealed partial class PopupCanvasManager
{
    const float LongestNewsSeconds = 120;

    public required NewContentPopup newContent;

    public bool IsTutorialContentsOpenPopupOpen => newContent.IsActive;

    // Each says whether there was something to show.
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

    /// <summary>Lets the player read as long as he likes, but not for ever.</summary>
    public IEnumerator Co_ReadNews()
    {
        yield return Wait.While(() => IsTutorialContentsOpenPopupOpen, LongestNewsSeconds);
        if (IsAlive)
            CloseTutorialContentsOpenPopup();
    }
}
