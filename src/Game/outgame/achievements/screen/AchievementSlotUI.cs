using Engine;

/// <summary>One achievement: paper when a reward waits, dark while it runs, with a tick when all is done.</summary>
public sealed class AchievementSlotUI : Component
{
    const float DoneRow = 0.45f;

    public required Text titleText,
        descriptionText,
        progressText,
        achivScoreText;
    public required Image paper,
        iconImage,
        progressBar;
    public required Box glow,
        rewards,
        progressBadge,
        completedBadge;
    public required Button claimButton,
        aboutGem;
    public required Picture ready,
        running;

    Action<string, int> _taken = null!; // Setup comes before anybody sees a row.
    int _step;

    /// <summary>Empty before it shows one.</summary>
    public string AchievementId { get; private set; } = "";

    public void Setup(Achievement achievement, AchievementManager achievements, Action<string, int> taken)
    {
        (int step, int total, bool canClaim) = achievements.GetFocus(achievement);
        int target = achievement.TargetOf(step);
        bool isDone = !canClaim && total >= target;
        AchievementId = achievement.id;
        _step = step;
        _taken = taken;
        iconImage.picture = Game.Of<PictureBook>()[achievement.icon];
        titleText.Show(achievement.title, achievement.chapter > 0 ? achievement.chapter : step);
        descriptionText.Show(achievement.description, target);
        progressText.Value = string.Create(Texts.Writing, $"{Math.Min(total, target):N0}/{target:N0}");
        progressBar.filled = (float)total / target;
        achivScoreText.Value = AnimatedCurrencyDisplay.FormatNumber(achievement.GemsOf(step));
        paper.picture = canClaim ? ready : running;
        paper.tint = iconImage.tint = Color.White.WithAlpha(isDone ? DoneRow : 1);
        glow.Object.IsOn = canClaim;
        claimButton.Object.IsOn = canClaim;
        // When the claim button is there, the key cursor stops only at that one.
        aboutGem.keysPass = canClaim;
        completedBadge.Object.IsOn = isDone;
        rewards.Object.IsOn = !isDone;
        progressBadge.Object.IsOn = !isDone && !canClaim;
        titleText.color = descriptionText.color = achivScoreText.color = canClaim ? Ink.OnLight : null;
    }

    protected override void Created() => claimButton.Authored += () => _taken(AchievementId, _step);
}
