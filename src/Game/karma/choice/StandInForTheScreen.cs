/*
 * Adds an opening call to the popup manager and a banner call to the karma manager; both return at
 * once without running a callback.
 */
using KarmaChoiceData = KarmaChoiceUIController.KarmaChoiceData;
public static class StandInForTheScreen
{
    public static void OpenKarmaSelectPopup(this PopupCanvasManager popups, Action onComplete, List<KarmaChoiceData> initialChoices, Action<Action<List<KarmaChoiceData>>>? rerollProvider, Action<KarmaChoiceData> onChoiceConfirmed, int? level) { }
    public static void ShowKarmaInfluenceBannerAndFx(this KarmaManager karma, float seconds) { }
}
