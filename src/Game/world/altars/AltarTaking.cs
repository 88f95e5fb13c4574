using System.Collections;
using Engine;

/// <summary>
/// How a hero takes the blessing of an altar: its icon rises and fades, he places the blessing on his board, and the
/// altar falls apart. If he doesn't place it, the altar has it again.
/// </summary>
sealed class AltarTaking(BlessingAltarController altar, AltarOffer offer, AltarFocus focus)
{
    const float CollapseSeconds = 1;

    /// <summary>In real time: until then the altar ignores touches.</summary>
    double _deadUntil;

    public bool IsUnderWay { get; private set; }

    /// <summary>The hero has the blessing, now or since before the game was closed.</summary>
    public bool IsTaken { get; set; }

    public bool CanBegin => !IsTaken && altar.Clock.IsRealOver(_deadUntil);

    /// <summary>From now on the altar ignores what becomes of the blessing on the board.</summary>
    public void Stop() => IsUnderWay = false;

    /// <summary>The altar has a new blessing, which can be taken at once.</summary>
    public void Forget() => _deadUntil = 0;

    public IEnumerator Co_Take(Player hero, BlessInstance blessing)
    {
        IsUnderWay = true;
        _deadUntil = altar.Clock.RealTime + altar.postInteractDeadZoneDuration;
        TaughtAltar? lesson = TaughtAltar.Begin(blessing);
        GameManager game = GameManager.Instance;
        game.StopPlay(altar);
        try
        {
            IsTaken = true;
            Remember(blessing.BaseData);
            altar.PlayTriggerSound();
            yield return focus.Ascend();
            altar.PlayActivateSound();
            focus.Hide();
            if (lesson is not null)
                yield return lesson.Co_Introduce();
        }
        finally
        {
            game.ResumePlay(altar);
        }
        Lay(hero, blessing, lesson);
        focus.ComeBack(altar.cameraTweenDuration);
    }

    static void Remember(Bless blessing)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (!BlessingAltarController.IsCamp && RunSessionReportBuffer.HasAnyActive)
        {
            RunSessionReportBuffer.RecordSelectedBless(blessing.itemID);
            RunSessionReportBuffer.PersistNow();
        }
        if (!blessing.IsBossBlessing)
            save.QueueBlessingDiscoveredAtNextCheckpoint(blessing.itemID);
        if (
            !BlessingAltarController.IsCamp
            && StageManager.Instance.TryGetActiveCharacterOfferPool(
                GameManager.Instance.currentPlayerType,
                out StageCharacterOfferPool? pool
            )
            && pool.blessingPool.Contains(blessing)
        )
            KarmaManager.Instance.GrantBlessUnlockFromStageOfferPool(blessing.itemID);
        save.SaveRuntimeCheckpointAtGateway(immediate: true);
    }

    void Lay(Player hero, BlessInstance blessing, TaughtAltar? lesson)
    {
        BlessBingoPopupController board = PopupCanvasManager.Instance.blessBingoPopupController;
        lesson?.PrepareBoard();
        if (BlessingAltarController.IsCamp)
            BingoManager.Instance.Curses.EnsureCursedSlotsInitializedIfEmpty(
                BoardCurses.UsualNumber,
                notifyBoardUpdated: true
            );
        board.Give(hero, blessing, laid: offer.ToResolve(blessing), ended: isLaid =>
        {
            lesson?.BoardClosed(isLaid);
            // The hero may have been taken elsewhere, and the altar with its room.
            if (!IsUnderWay)
                return;
            End(isLaid, blessing);
            // A newcomer may have laid the blessing before he has read what it does.
            if (isLaid && SaveLoadDataManager.Instance.Server.discoveredBlessingItemIds.Count == 1)
                PopupCanvasManager.Instance.blessingInfoVisController.Remind(blessing);
        });
        lesson?.BoardOpened();
    }

    void End(bool isLaid, BlessInstance blessing)
    {
        if (isLaid && altar.Waves is null)
        {
            altar.Run(Co_Collapse());
            return;
        }
        IsUnderWay = false;
        // Between waves the altar draws its next blessing now.
        if (isLaid)
            return;
        IsTaken = false;
        altar.ShowBlessing(blessing);
    }

    IEnumerator Co_Collapse()
    {
        offer.Clear();
        altar.Animator.SetBool("isGet", true);
        yield return Wait.RealSeconds(CollapseSeconds);
        altar.PlayCollapseSound();
        altar.Sleep();
    }
}
