using static EventModeData;

/// <summary>Members for others to call, who may ask here for any mode. One without keys has another popup.</summary>
public partial class DoubleEntryConfirmPopupUI
{
    public override void Open(GameModeType mode)
    {
        if (SpecialMode.Of(mode) is KeyMode)
            base.Open(mode);
        else
            PopupOf(mode).Open(mode);
    }

    public override void Open(ModeBannerEntry entry)
    {
        if (SpecialMode.Of(entry.mode) is KeyMode)
            base.Open(entry);
        else
            PopupOf(entry.mode).Open(entry);
    }

    public void OpenChallengeChapter(ChallengeChapterDefinition definition) =>
        Popups.Get<ChallengeConfirmPopupUI>().Open(definition);

    static EventModeConfirmPopupUI PopupOf(GameModeType mode) =>
        SpecialMode.Of(mode)?.EntryPopup as EventModeConfirmPopupUI ?? Popups.Get<EventModeConfirmPopupUI>();
}
