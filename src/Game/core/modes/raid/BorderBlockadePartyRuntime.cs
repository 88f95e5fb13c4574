using System.Collections;
using System.Numerics;
using Audio.BGM;
using Engine;

/// <summary>
/// The heroes of a raid, who take turns at one boss. Each has thirty seconds before the corrosion takes him; what he
/// leaves of them is lost. Time runs only while the boss lets it run.
/// </summary>
public static class BorderBlockadePartyRuntime
{
    public const float HeroCorrosionDurationSeconds = 30,
        PartySwapInvincibilitySeconds = 3;

    const float FallSeconds = 1,
        WaySeconds = 1,
        NoticeSeconds = 10;

    /// <summary>No hero of the party fights any more.</summary>
    public static event Action? OnEnded
    {
        add => Game.Own<Listeners>().Ended += value;
        remove => Game.Own<Listeners>().Ended -= value;
    }

    public static bool IsActive => Now is not null;
    public static IReadOnlyList<PlayerType> CurrentParty =>
        [.. Now?.Members.Select(static member => member.playerType) ?? []];
    public static int ActiveIndex => Now?.Index ?? 0;
    public static bool IsSwitching => Now is { IsSwitching: true };
    public static float ActiveHeroTimeRemaining => Now?.Remaining ?? 0;
    public static float TotalBattleDurationSeconds => (Now?.Members.Count ?? 0) * HeroCorrosionDurationSeconds;

    /// <summary>The seconds of the hero who fights, and of those who wait for their turn.</summary>
    public static float TotalTimeRemaining =>
        Now is { } party
            ? ActiveHeroTimeRemaining + HeroCorrosionDurationSeconds * (party.Members.Count - 1 - party.Index)
            : 0;

    /// <summary>The party that fights; null for none.</summary>
    static Session? Now => Game.Find<Session>();

    /// <summary>Without one to three heroes there is no party, and the first hero fights alone.</summary>
    public static void Begin(BorderBlockadeService.PendingRunContext? context)
    {
        if (Now is { } old)
            Game.Current.Remove(old);
        if (context?.Fighters is not { Count: >= 1 and <= RaidRules.PartySize } party)
            return;
        Game.Current.Add(new Session { Members = [.. party] });
        RefreshCorrosionGauge();
    }

    public static void End()
    {
        if (Now is not { } party)
            return;
        Game.Current.Remove(party);
        party.HideNotice();
        Game.Own<Listeners>().Tell();
        FixedCanvasManager.InstanceOrNone?.HideBorderBlockadeCorrosionGauge();
    }

    public static void RefreshCorrosionGauge()
    {
        if (IsActive)
            FixedCanvasManager.InstanceOrNone?.ShowBorderBlockadeCorrosionGauge(
                ActiveHeroTimeRemaining,
                HeroCorrosionDurationSeconds
            );
    }

    public static bool TryGetActiveSkinIndex(out int skinIndex)
    {
        Session? party = Now;
        skinIndex = party?.Members[party.Index].skinIndex ?? 0;
        return party is not null;
    }

    /// <summary>True once, when the last one's time is over.</summary>
    public static bool TickActiveHero(float deltaTime, GameManager game)
    {
        if (Now is not { IsSwitching: false, IsOver: false } party)
            return false;
        party.Remaining = Math.Max(0, party.Remaining - Math.Max(0, deltaTime));
        RefreshCorrosionGauge();
        if (party.Remaining > 0)
            return false;
        if (party.Index + 1 < party.Members.Count)
            Switch(party, game, isCorroded: true);
        else
            party.IsOver = true;
        return party.IsOver;
    }

    /// <summary>False when the run ends with this hero.</summary>
    public static bool TryHandlePlayerDefeat(GameManager game)
    {
        if (SaveLoadDataManager.Instance.CurrentGameMode != GameModeType.BorderBlockade || Now is not { } party)
            return false;
        // The next one is on his way.
        if (party.IsSwitching)
            return true;
        if (party.Index + 1 >= party.Members.Count)
        {
            End();
            return false;
        }
        party.Remaining = 0;
        RefreshCorrosionGauge();
        Switch(party, game, isCorroded: false);
        return true;
    }

    static void Switch(Session party, GameManager game, bool isCorroded)
    {
        party.IsSwitching = true;
        if (isCorroded && game.ActivePlayer is { } worn)
        {
            worn.CancelCurrentActionAndIdle(true, true);
            worn.Animator.SetTrigger("Die");
            PopupCanvasManager.Instance.ShowSystemMessage("raid.corroded", NoticeSeconds);
            party.Notice = PopupCanvasManager.Instance.systemMessageUI.ShowGeneration;
        }
        game.StopPlay(party);
        game.Run(Co_Switch(party, game));
    }

    static IEnumerator Co_Switch(Session party, GameManager game)
    {
        try
        {
            yield return Wait.RealSeconds(FallSeconds);
            // The raid may be given up during either wait.
            if (Now != party)
                yield break;
            Vector3 place = default;
            if (game.CurrentRoom?.TryGetBorderBlockadePartyRespawnPosition(out place) == true)
                CameraController.Instance.MoveToWorldPosition(new(place.X, place.Y), WaySeconds);
            yield return Wait.RealSeconds(WaySeconds);
            if (Now != party)
                yield break;
            BringNext(party, game);
        }
        finally
        {
            party.IsSwitching = false;
            party.HideNotice();
            game.ResumePlay(party);
            // The one who fell has stopped it too.
            if (Now == party)
                game.onGameStop = false;
        }
    }

    static void BringNext(Session party, GameManager game)
    {
        Calm(game);
        BorderBlockadeService.PartyMember next = party.Members[++party.Index];
        if (!game.TryChangePlayer(next.playerType, next.skinIndex) || game.ActivePlayer is not { } hero)
        {
            Log.Warning($"[BorderBlockadeParty] the next hero can't come: index={party.Index} type={next.playerType}");
            End();
            game.RunEnd.Lose();
            return;
        }
        party.Remaining = HeroCorrosionDurationSeconds;
        hero.HealthSystem.ApplyImmortal(PartySwapInvincibilitySeconds);
        CameraController.Instance.PrepareFollowTargetImmediate(hero.Object);
        hero.PlayResurrectionEffect();
        Bgm.Raise(BgmEvent.Resurrected);
        EventManager.Instance.BroadcastPlayerRevived(hero);
        Calm(game);
        RefreshCorrosionGauge();
        Log.Info(
            $"[BorderBlockadeParty] the next hero fights: index={party.Index} type={next.playerType} "
                + $"skin={next.skinIndex}"
        );
    }

    /// <summary>The boss breaks off his blow, which was meant for the hero before.</summary>
    static void Calm(GameManager game)
    {
        foreach (Enemy enemy in game.CurrentRoom?.SpawnedEnemies ?? [])
        {
            if (enemy is not EnemyBoss { IsAlive: true, IsDie: false })
                continue;
            enemy.CancelCurrentAction();
            enemy.aiMachine.SetActionInProgress(false);
            enemy.aiMachine.blackBoard.ReFreshBlackBoard(clearMemory: true);
            enemy.aiMachine.SetWaitTimer(0);
        }
    }

    sealed class Session
    {
        public required List<BorderBlockadeService.PartyMember> Members { get; init; }
        public int Index { get; set; }
        public float Remaining { get; set; } = HeroCorrosionDurationSeconds;
        public bool IsSwitching { get; set; }
        public bool IsOver { get; set; }

        /// <summary>
        /// The message that the corrosion took a hero; see <see cref="SystemMessageUI.ShowGeneration"/>.
        /// </summary>
        public int Notice { get; set; }

        /// <summary>Call it when the next hero stands there, or the party is done.</summary>
        public void HideNotice()
        {
            if (PopupCanvasManager.InstanceOrNone?.systemMessageUI is { } told && told.IsShowingGeneration(Notice))
                told.HideImmediate();
        }
    }

    sealed class Listeners
    {
        public event Action? Ended;

        public void Tell() => Ended.Tell("raid");
    }
}
