/// <summary>The blessing that is being placed now, and what the player has done with it so far.</summary>
sealed class PlacementTurn
{
    public PlacementTurn(PlacementOpening opening, BingoManager board)
    {
        (Opening, Before) = (opening, new(board));
        Placement = new(
            opening.Blessing,
            Before.Blessings,
            board.IsSlotLocked,
            TutorialManager.Instance.Blessings.Slot
        );
    }

    public PlacementOpening Opening { get; }
    public BoardBefore Before { get; }
    public BlessingPlacement Placement { get; }

    /// <summary>Null until the player has confirmed, and again once it has taken effect.</summary>
    public PlacementOutcome? Outcome { get; set; }

    /// <summary>Confirming is possible from this moment of real time on.</summary>
    public required double ConfirmFrom { get; set; }

    /// <summary>The old blessing about whose loss the player was warned.</summary>
    public BlessInstance? WarnedOf { get; set; }
}

/// <summary>A blessing that was handed in. The numbers tell listeners which one an event is about.</summary>
sealed record PlacementOpening(int Number, Player Player, BlessInstance Blessing);
