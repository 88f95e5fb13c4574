using System.Numerics;
using Engine;

/// <summary>One gift in the list of all gifts. They grow on a long stalk, left and right in turn.</summary>
public sealed class AstraGiftRow : Component
{
    public required Image leaf,
        icon,
        plate;
    public required Button gift;
    public required Box got;
    public required Text title,
        effect,
        level;
    public required Picture lit,
        dark,
        plain,
        next;

    /// <summary>The colours of gifts that come later, and of the words beside them.</summary>
    public required Color later,
        laterWords;
    public float nextScale = 1.34f;

    Action<int> _asked = null!; // Show comes before anybody sees a row.
    int _gift;

    /// <param name="number">The place of the gift, from 1.</param>
    /// <param name="asked">Called with that number when the gift is pressed.</param>
    public void Show(int number, Action<int> asked)
    {
        AstraManager astra = AstraManager.Instance;
        _gift = number;
        _asked = asked;
        int reachedAt = number * AstraRewardTable.RewardStepTotalLevel,
            goal = astra.GetNextGoalDisplayLevel();
        bool isOwn = reachedAt < goal || astra.TotalLevel >= AstraManager.MaxTotalLevel,
            isNext = !isOwn && reachedAt == goal;
        float side = number % 2 == 1 ? 1 : -1;
        Place(leaf, side);
        Place(gift, side);
        Place(title, -side);
        Place(effect, -side);
        leaf.mirror = side < 0;
        leaf.picture = isOwn ? lit : dark;
        plate.picture = isNext ? next : plain;
        level.Value = AnimatedCurrencyDisplay.FormatNumber(reachedAt);
        got.Object.IsOn = isOwn;
        gift.Object.LocalScale = new(isNext ? nextScale : 1);
        // A scene can have a shorter table of its own. Its last rows are empty.
        AstraRewardEntry? record = astra.RewardTable.GetRewardByReachedIndex(number);
        gift.isPressable = record is not null;
        icon.Object.IsOn = record?.icon is not null;
        icon.picture = record?.icon;
        icon.tint = isOwn || isNext ? Color.White : later;
        gift.Object.Need<Image>().tint = icon.tint;
        title.color = isOwn || isNext ? null : laterWords;
        title.WriteBy(() => record?.GetDisplayNameOrFallback() ?? "");
        effect.WriteBy(() => record?.GetDescriptionOrFallback() ?? "");
    }

    protected override void Created() => gift.Authored += () => _asked(_gift);

    static void Place(Component part, float side)
    {
        Box box = part.Object.Need<Box>();
        box.at = box.at with { Offset = new Vector2(Math.Abs(box.at.Offset.X) * side, box.at.Offset.Y) };
    }
}
