using System.Collections;
using Engine;
using OutGame.Backend;

/// <summary>
/// Tells the player at the start of a special mode what to do, how much time there is and what it pays.
/// </summary>
public sealed class ModeBriefing : Component
{
    public float seconds = 8;

    Routine? _telling;

    /// <summary>
    /// The run whose player has been told. Later stages of a challenge and deeper floors of the mine also begin with a
    /// floor 0.
    /// </summary>
    SpecialMode? _told;

    /// <summary>
    /// What to do in a mode, without the line about its rewards: for screens that show them themselves, and for a mode
    /// that pays nothing any more. Empty for a mode without a text.
    /// </summary>
    public static string WhatToDo(GameModeType mode) =>
        Game.Of<Texts>().Find($"mode.about.{mode}") is { } about
            ? Texts.Fill(
                string.Join(
                    '\n',
                    about.Split('\n').Where(static line => !line.Contains("{1}", StringComparison.Ordinal))
                ),
                SpecialMode.Of(mode)?.BossSeconds
            )
            : "";

    protected override void Enabled()
    {
        EventManager events = EventManager.Instance;
        events.OnRoomStart += RoomStarts;
        events.OnRoomExit += RoomLeft;
    }

    protected override void Disabled()
    {
        EventManager events = EventManager.Instance;
        events.OnRoomStart -= RoomStarts;
        events.OnRoomExit -= RoomLeft;
    }

    void RoomStarts(Room room)
    {
        if (room.floor != 0 || GameManager.Instance.CurrentState != GameManager.GameState.InRun)
            return;
        if (GameManager.Instance.Mode is not { } mode || mode == _told || WhatToDo(mode.Type).Length == 0)
            return;
        _told = mode;
        _telling?.Stop();
        _telling = Run(Co_Tell(mode));
    }

    void RoomLeft(Room room) => _telling?.Stop();

    IEnumerator Co_Tell(SpecialMode mode)
    {
        List<RewardPopup.RewardItemData> prize = mode.Prize();
        PopupCanvasManager panel = PopupCanvasManager.Instance;
        panel.eventModeDescriptionPopup.WriteBy(() =>
            prize.Count > 0
                ? Game.Of<Texts>()
                    .Format($"mode.about.{mode.Type}", mode.BossSeconds ?? 0, string.Join(", ", prize.Select(Line)))
                : WhatToDo(mode.Type)
        );
        try
        {
            // In game time: behind the settings, or the board that is laid at the border, nobody reads it.
            double end = Clock.Time + seconds;
            // The boss comes where it is read.
            yield return Wait.Until(() => Clock.IsOver(end) || GameManager.Instance.IsBossCinematicActive);
        }
        finally
        {
            panel.SetEventModeDescription("");
            // The waves have another text to show in the same place.
            WaveModeManager.Instance.Describe();
        }
    }

    static string Line(RewardPopup.RewardItemData reward) =>
        Game.Of<Texts>().Format("mode.reward", ExchangeGoods.Sign(reward.itemType), reward.amount);
}
