/*
 * Fetches each hero popup by its type, hands it a hero or a callback, and only then opens it,
 * since the popups fill themselves while opening. A hero confirmed in the selection popup comes
 * back through its event to ChangeHero. That switches the player and lets the profile follow.
 */
using Audio.SFX;
using Engine;

/// <summary>Opens the popups about heroes.</summary>
public sealed partial class PopupCanvasManager
{
    /// <param name="onClose">Called when the popup closes. It replaces the one that was given before.</param>
    public void OpenCharacterSelectPopup(Action? onClose = null)
    {
        CharacterSelectPopupUI heroes = GetPopup<CharacterSelectPopupUI>();
        heroes.OnCloseCallback = onClose;
        if (UIManager.Instance.CurrentOpenPopup == heroes)
            return;
        // Removing the handler first keeps repeated openings from adding it twice.
        heroes.controller.OnSelectionChanged -= ChangeHero;
        heroes.controller.OnSelectionChanged += ChangeHero;
        Sfx.Play(SfxId.UI_PopupSmallOpen);
        heroes.Open();
    }

    public void OpenGetHeroPopup(PlayerType playerType, int skinIndex)
    {
        GetHeroPopupUI news = GetPopup<GetHeroPopupUI>();
        news.Prepare(playerType, skinIndex);
        Sfx.Play(SfxId.UI_PopupSmallOpen);
        news.Open();
    }

    public void OpenCharacterInfoPopup(PlayerType playerType)
    {
        CharacterInfoPopupUI about = GetPopup<CharacterInfoPopupUI>();
        about.Prepare(playerType);
        about.Open();
    }

    static void ChangeHero(PlayerType hero)
    {
        // Read before the switch, since the profile needs the old hero too.
        PlayerType before = GameManager.Instance.currentPlayerType;
        GameManager.Instance.TryChangePlayer(hero, -1);
        UserProfileService.Instance.FollowAsync(before, hero).Watch("showing the next hero as the player's face");
    }
}
