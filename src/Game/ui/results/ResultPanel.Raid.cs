using Engine;

/// <summary>What a raid was worth.</summary>
public sealed partial class ResultPanel
{
    public Box? borderBlockadeResultGO, borderBlockadeNewRecordGO;
    public Text? borderBlockadeDamageText, borderBlockadeTimeBonusText, borderBlockadeFinalScoreText;
    public BingoBoardView? borderBlockadeBoardView3x3, borderBlockadeBoardView4x4;

    public void ShowBorderBlockadeVictory(BorderBlockadeService.ScoreResult? scoreResult, Action? onConfirm)
    {
        Object.IsOn = true;
        ResetMoonEvent();
        _tally = null;
        if (scoreResult is null) return;
        _onConfirmHandler = onConfirm;
        ShowOnly(borderBlockadeResultGO);
        if (borderBlockadeResultGO is null)
        {
            Log.Error("[BorderBlockade] Result(RaidBattleEnd) 결과 패널을 찾지 못했습니다.");
            GoOnWithoutResult("its view is missing");
            return;
        }
        Write(borderBlockadeDamageText, ResultNumbers.Grouped(scoreResult.damage));
        Write(borderBlockadeTimeBonusText, "+" + ResultNumbers.Grouped(scoreResult.timeBonus));
        Write(borderBlockadeFinalScoreText, ResultNumbers.Grouped(scoreResult.finalScore));
        if (borderBlockadeNewRecordGO is { } record) record.Object.IsOn = scoreResult.isNewRecord;
        FillBoard(borderBlockadeBoardView3x3, borderBlockadeBoardView4x4);
        Come(borderBlockadeConfirmButton, inputBlockDuration);
    }

    static void Write(Text? label, string text)
    {
        if (label is not null) label.Value = text;
    }
}
