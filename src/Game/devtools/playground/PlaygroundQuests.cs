using System.Collections;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>The quests of a player who does one of them at each press, also without a line.</summary>
public sealed class PlaygroundQuests : Component
{
    public required Button quests, work, line;
    public required Text lineState;

    static ServerLine Line => Game.Of<ServerConnection>().Line;

    protected override void Created()
    {
        quests.Clicked += static () => PopupCanvasManager.Instance?.OpenQuestPopup();
        work.Clicked += Work;
        line.Clicked += () =>
        {
            Line.IsCut = !Line.IsCut;
            ShowLine();
        };
    }

    protected override void Started() => Run(Co_Prepare());

    IEnumerator Co_Prepare()
    {
        ShowLine();
        SaveLoadDataManager.Instance?.InitializeFromLocal();
        yield return Wait.Until(static () => AuthRuntimeContext.Instance.FirebaseUid is not null);
        yield return UserCurrencyManager.Instance?.InitializeCurrency();
        yield return DailyQuestManager.Instance?.SyncAsync();
        quests.Press();
    }

    void ShowLine() => lineState.Show(Line.IsCut ? "quests.line_cut" : "quests.line");

    /// <summary>The first quest that isn't done.</summary>
    static void Work()
    {
        if (DailyQuestManager.Instance is not { } today || today.SelectedQuests.FirstOrDefault(quest => !today.IsQuestCompleted(quest)) is not { } next || today.Config.GetQuestById(next) is not { } quest) return;
        today.ReportProgress(quest.questType, quest.targetValue);
    }
}
