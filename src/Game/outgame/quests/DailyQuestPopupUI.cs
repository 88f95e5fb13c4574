/// <summary>
/// The quests of the day, and the chest at the end of the way. What lies in it is looked after by its
/// <see cref="DailyQuestUIController"/>.
/// </summary>
public sealed class DailyQuestPopupUI : PopupUI
{
    DailyQuestUIController Controller => Object.Need<DailyQuestUIController>();

    protected override void OnOpen() => Controller.Open();
}
