/*
 * Lets the player mark one of the week's pieces and claims it from the server. Opening reads the
 * week's item ids, fills the slots and clears the choice. Taps lead to Choose, which sets the
 * choice together with the ticks, the take button and the description, so these agree. A claim
 * ends with the reward, or with a refusal that closes the popup or fills it again. The arrays of
 * slots, buttons and ticks belong together by index.
 */
using Engine;
using OutGame.Backend;

/// <summary>Asks which of the week's pieces the player takes.</summary>
public sealed class WeeklyPiecePopup : PopupUI
{
    const string NotOfThisWeek = "ERR_ITEM_NOT_IN_ACTIVE_POOL";

    public required EquipmentSlotUI[] pieces;
    public required Button[] choices;
    public required Box[] ticks;
    public required PayButton take;

    /// <summary>What the chosen piece is and gives, so that nobody takes one unseen.</summary>
    public required Box about;
    public required Text pieceName,
        effect,
        hint;
    public required EquipmentStatLine[] stats;

    IReadOnlyList<int> _items = [];
    int? _chosen;

    protected override void Created()
    {
        base.Created();
        for (int i = 0; i < choices.Length; i++)
        {
            // The handler needs its own copy. It would otherwise see the loop variable's last
            // value, choices.Length, on every tap.
            int place = i;
            choices[i].Authored += () => Tap(place);
            choices[i].holdSeconds = pieces[i].longPressDuration;
            choices[i].Held += pieces[i].OpenDetails;
        }
        take.WhenPressed(Take);
    }

    protected override void OnOpen()
    {
        _items = WeeklyPieceOffer.Weeks.At(DailyResetPolicy.NowUtcMs);
        WeeklyPieceOffer.Fill(pieces, _items);
        Choose(null);
    }

    /// <summary>Chooses a piece. A tap on the chosen one, or on an empty place, chooses none.</summary>
    void Tap(int place)
    {
        // Taps do nothing while the button waits. With three items, place 3 counts as empty, since
        // 3 >= 3.
        if (!take.IsWaiting)
            Choose(_chosen == place || place >= _items.Count ? null : place);
    }

    void Choose(int? place)
    {
        _chosen = place;
        // When place is null, the comparison is false for every index, so all ticks go off.
        for (int i = 0; i < ticks.Length; i++)
            ticks[i].Object.IsOn = i == place;
        take.Object.Need<Button>().isPressable = place is not null;
        Tell(place is { } chosen ? pieces[chosen].Equipment : null);
    }

    void Tell(EquipmentInstance? piece)
    {
        about.Object.IsOn = piece is not null;
        hint.Object.IsOn = piece is null;
        if (piece is null)
            return;
        pieceName.WriteBy(() => EquipmentNames.Of(piece.Data));
        EquipmentStatLine.ShowAll(stats, piece);
        effect.WriteBy(() => EquipmentSubOptionLocalizationUtil.GetEffectText(piece));
    }

    async Task Take()
    {
        // The button is locked until a piece is chosen.
        int item = _items[_chosen!.Value];
        GachaManager.ClaimEquipmentPickupEventResultDto answer =
            await GachaManager.Instance.ClaimEquipmentPickupEventAsync(item);
        if (answer.Success)
        {
            // The popup may be gone after the wait. The reward is shown all the same, since the
            // piece has been granted.
            if (IsAlive)
                Close();
            PopupCanvasManager.Instance.OpenRewardPopup([new((ItemIDType)answer.GrantedItemId, 1)]);
            return;
        }
        Log.Warning($"[summons] the piece {item} of the week wasn't given: {answer.Error}");
        if (!IsAlive)
            return;
        if (!WeeklyChoice.IsEarned)
            Close(); // He has chosen on another device.
        else
            OnOpen();
        // Comes after closing or refilling, so the player reads the reason in both cases.
        SystemMessages.Refuse(
            answer.Error == NotOfThisWeek
                ? "UI_EquipmentPickup_RotationUpdated_Info"
                : "UI_EquipmentPickup_ClaimFailed_Info"
        );
    }
}
