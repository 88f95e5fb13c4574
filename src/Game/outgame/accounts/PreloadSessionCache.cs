using Engine;

namespace OutGame.Boot;

/// <summary>What the title has asked the server, so that the camp needn't.</summary>
public sealed class PreloadSessionCache
{
    public static PreloadSessionCache Instance => Game.Own<PreloadSessionCache>();

    public DailyStatusResponse? DailyGiftStatus { get; set; }

    /// <summary>Null while nobody has decided it.</summary>
    public bool? DailyGiftShouldAutoOpen { get; set; }

    /// <summary>The second board, for those who are new.</summary>
    public DailyStatusResponse? DailyGiftDudiStatus { get; set; }

    public void ConsumeDailyGiftStatus() => (DailyGiftStatus, DailyGiftShouldAutoOpen) = (null, null);
}
