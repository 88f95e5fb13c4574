using System.Collections;
using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>
/// The boss at the end of a stage. He is introduced before the fight and has a health bar, a time limit and a
/// slow-motion death. Those are small classes of their own.
/// </summary>
public class EnemyBoss : Enemy
{
    /// <summary>The source of the modifiers that he gets when his time is over.</summary>
    public static readonly object BossEnrageSource = new();

    /// <summary>Below this part of their health, bosses fight in another way.</summary>
    protected const float SecondHalf = 0.5f;

    const int WarningRepeatCount = 2;
    const float RageFadeSeconds = 0.3f;
    static readonly Color _rageTint = new(1, 0.55f, 0.55f),
        _rageRim = new(0.45f, 0, 0, 0.65f);

    /// <summary>The effect where he dies. Bosses that tests put together have none.</summary>
    public Template? bossKillPrefab;

    /// <summary>Attacks that he only considers once half of his health is gone.</summary>
    public AttackData[] secondHalfAttacks = [];

    Routine? _entrance,
        _warning;
    BossBar? _bar;
    bool _usesExtendedHealth;

    public EnemyBoss() => Time = new(this);

    public BossClock Time { get; }

    /// <summary>The time limit is over, which has made him stronger.</summary>
    public bool IsEnraged { get; private set; }

    /// <summary>True in raids of later seasons, where he has more health than an int can hold.</summary>
    public override bool UseExtendedBossHealth => _usesExtendedHealth;

    public override bool Initialize(Grid? newGrid)
    {
        // Must come first, since his health depends on it.
        _usesExtendedHealth = GameManager.Instance.Mode is { HasVastBoss: true };
        // He may begin anew while he stands in the room, with nothing of his last life switched off.
        EndEntrance();
        LeaveBar();
        if (!base.Initialize(newGrid))
            return false;
        CalmDown();
        // There is no introduction in practice: the player wants to start at once.
        FixedCanvasManager? hud = GameManager.Instance.IsCharacterPracticeActive
            ? null
            : FixedCanvasManager.InstanceOrNone;
        if (hud is not null)
            TakeBar(hud);
        // Must come after the bar, which shows the time from the first moment on.
        Time.Reset();
        if (hud is not null)
            _entrance = Run(Co_PlayBossIntro(hud));
        Time.TryStart();
        return true;
    }

    /// <summary>Called when the player gives up the run. Ends the introduction at once.</summary>
    public void AbortCinematicFromForfeit()
    {
        EndEntrance();
        CameraController.Instance.PrepareFollowTargetImmediate(GameManager.Instance.ActivePlayer?.Object);
    }

    public void UpdateBossHpUI(int currentHp, int prevHp, int MaxHp)
    {
        if (!HealthSystem.UsesExtendedBossHealth)
            ShowHealth(currentHp, prevHp, MaxHp);
    }

    /// <summary>Some bosses add a sound at the start.</summary>
    protected virtual IEnumerator Co_PlayBossIntro(FixedCanvasManager fixedCanvas) =>
        new BossEntrance(this, fixedCanvas, PlayBossIntroWarningSfx).Co_Play();

    protected virtual void PlayBossIntroWarningSfx()
    {
        Sfx.Play(SfxId.World_BossIntroWarning);
        if (SoundManager.Instance.TryGetSfxClipLength(SfxId.World_BossIntroWarning, out float seconds))
            _warning = Run(Co_WarnAgain(seconds));

        static IEnumerator Co_WarnAgain(float seconds)
        {
            for (int times = 1; times < WarningRepeatCount; times++)
            {
                yield return Wait.RealSeconds(seconds);
                Sfx.Play(SfxId.World_BossIntroWarning);
            }
        }
    }

    /// <summary>Moves one step. Also ends if something interrupts the step.</summary>
    protected IEnumerator Co_StepTo(Grid next)
    {
        if (!PerformMoveAction(next))
            yield break;
        while (!IsDie && CurrentState == CharacterState.Moving)
            yield return null;
    }

    protected internal static void PlayBossKillSfxAt(Vector2 worldPosition)
    {
        Sfx.PlayAt(SfxId.World_BossKillFx, worldPosition);
        Sfx.PlayAt(SfxId.World_BossKillFx2, worldPosition);
    }

    internal void ShowTime(float seconds) => _bar?.ShowTime(seconds, BossClock.EndsInRage);

    /// <summary>Makes him stronger and faster until he dies.</summary>
    internal void Rage()
    {
        IsEnraged = true;
        BossBattleSettings? settings = entry?.bossBattleSettings;
        Gain(StatType.Attack, settings?.enrageAttackPercent, 1);
        Gain(StatType.MoveSpeed, settings?.enrageMoveSpeedPercent, 0.3f);
        Gain(StatType.AttackSpeed, settings?.enrageAttackSpeedPercent, 0.3f);
        TintTo(_rageTint, RageFadeSeconds);
        ChangeOutLineColorForEnemy(new Color(0, 0, 0), _rageRim, RageFadeSeconds, restore: false);

        void Gain(StatType stat, float? percent, float usual) =>
            AttributeSystem.AddModifier(
                stat,
                new(
                    percent is > 0 and var own ? own : usual,
                    ModifierType.Percent,
                    BossEnrageSource,
                    StatModifierLayer.Run
                )
            );
    }

    protected override void Created()
    {
        base.Created();
        Object.Add(new SeeThrough());
    }

    protected override void Enabled()
    {
        base.Enabled();
        EventManager.Instance.OnRoomPhaseChanged += RoomPhaseChanged;
    }

    protected override void Disabled()
    {
        EventManager.Instance.OnRoomPhaseChanged -= RoomPhaseChanged;
        EndEntrance();
        LeaveBar();
        Time.Stop();
        CalmDown();
        base.Disabled();
    }

    protected override void Update()
    {
        base.Update();
        // No introduction for a dead hero.
        if (_entrance is not null && GameManager.Instance.ActivePlayer is { CurrentHp: < 1 })
            EndEntrance();
        Time.Update();
        foreach (AttackData attack in attacks)
            if (AttackSystem.GetAttackInstance(attack) is { } known)
                known.SuppressFromPossibleAttack = IsHeldBack(attack);
    }

    /// <summary>Whether he doesn't even consider that attack now.</summary>
    protected virtual bool IsHeldBack(AttackData attack) =>
        HealthSystem.HealthRatio > SecondHalf && secondHalfAttacks.AsSpan().Contains(attack);

    protected override void HandleDeath()
    {
        // In this order, since the second one saves what the first one has measured.
        CampaignRunObjectiveTracker.RecordBossDefeated();
        SaveLoadDataManager.Instance.RecordStageBossDefeated();
        EndEntrance();
        RaidFight.BossFell(HealthSystem.MaxHp64, Time.Remaining);
        Time.Stop();
        CalmDown();
        base.HandleDeath();
        if (_bar is null)
            return;
        LeaveBar();
        FixedCanvasManager.Instance.SetBossHpVisible(false);
    }

    protected override IEnumerator DieCoroutine()
    {
        GameManager.Instance.NotifyBossDeathCinematicBegin();
        try
        {
            yield return null;
            yield return SlowEnd.Co_Play(bossKillPrefab, PlaceOfDeath);
            yield return WaitUntilDieAnimationFinished();
            FinishDeathSequenceFromPoolOrCorpse();
        }
        finally
        {
            GameManager.Instance.NotifyBossDeathCinematicEnd();
        }
    }

    void RoomPhaseChanged(GameManager.RoomPhase phase) => Time.TryStart();

    void EndEntrance()
    {
        _warning?.Stop();
        Routine? running = _entrance;
        _entrance = null;
        running?.Stop();
    }

    void CalmDown()
    {
        AttributeSystem.RemoveAllModifiersFromSource(BossEnrageSource);
        if (IsEnraged)
            ResetColorInstant();
        IsEnraged = false;
    }

    void TakeBar(FixedCanvasManager hud)
    {
        _bar = hud.GetBossHpGroup();
        hud.SetBossName(entry?.displayName);
        _bar.Begin(Renderer.picture);
        _bar.Owner = Object;
        // The boss has a large bar on the screen, so the small one above him is hidden.
        Object.NeedInChildren<HpBarBehaviour>().Object.IsOn = false;
        HealthSystem.OnHealthChanged += UpdateBossHpUI;
        HealthSystem.OnExtendedBossHealthChanged += ShowHealth;
    }

    void LeaveBar()
    {
        _bar?.Owner = null;
        _bar = null;
        HealthSystem.OnHealthChanged -= UpdateBossHpUI;
        HealthSystem.OnExtendedBossHealthChanged -= ShowHealth;
    }

    void ShowHealth(long current, long previous, long most)
    {
        RaidFight.HealthChanged(current, previous, most);
        _bar?.ShowLife((float)((double)current / most), (float)((double)previous / most));
    }
}
