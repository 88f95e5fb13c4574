public sealed partial class BorderBlockadeService
{
    /// <summary>
    /// One fight, from its payment until the player has read what it was worth. Whatever the server hears of it is
    /// written by this class alone, so that it is told the fight that was paid and fought.
    /// </summary>
    public sealed class PendingRunContext
    {
        // What was paid for.

        public string ownerUid { get; init; } = "";
        public string releaseChannel { get; init; } = "";
        public string eventId { get; init; } = "";
        public string clientConfigId { get; init; } = "";
        public string attemptId { get; init; } = "";
        public BorderBlockadeDifficulty difficulty { get; init; } = BorderBlockadeDifficulty.Easy;

        /// <summary>It costs nothing, and the server doesn't hear of it.</summary>
        public bool practice { get; init; }
        public BorderBlockadeSeasonConfig? config { get; init; }

        /// <summary>The heroes who fight, in this order.</summary>
        public List<PlayerType> party { get; init; } = [];

        // What the heroes bring along. The player chooses it after he has paid.

        /// <summary>The party with its skins. Empty when all wear their first look.</summary>
        public List<PartyMember> partyMembers { get; set; } = [];

        /// <summary>Whoever wants to know who fights asks for these, and not for one of the two lists.</summary>
        internal List<PartyMember> Fighters =>
            partyMembers.Count == party.Count
                ? partyMembers
                : party.ConvertAll(static hero => new PartyMember { playerType = hero });

        /// <summary>The board that all heroes share. Empty until the player has laid it.</summary>
        public List<BorderBlockadeRaidBlessPlacement> raidBlessPlacements { get; set; } = [];

        /// <summary>The player is asked for the board once the first hero stands at the border.</summary>
        public bool raidBlessArrangePending { get; set; }

        // The fight.

        public BorderBlockadeCombatRecorder combatRecorder { get; } = new();
        public long bossMaxHp { get; private set; }
        public long bossDamageDealt { get; private set; }
        public bool timedOut { get; private set; }

        // What it was worth.

        public ScoreResult? scoreResult { get; private set; }
        public BorderBlockadeCombatLog? combatLog { get; private set; }

        /// <summary>Written once, and sent again unchanged until the server has answered.</summary>
        public BorderBlockadeSubmitRunRequest? frozenSubmitRequest { get; private set; }
        public BorderBlockadeSubmitRunResponse? confirmedSubmitResponse { get; private set; }

        /// <param name="damage">All that the boss has lost so far. Healed, he doesn't get any of it back.</param>
        internal void Strike(long bossHealth, long damage)
        {
            if (bossHealth < 1)
                return;
            bossMaxHp = Math.Max(bossMaxHp, bossHealth);
            bossDamageDealt = Math.Max(bossDamageDealt, Math.Clamp(damage, 0, bossHealth));
        }

        internal void RunOutOfTime() => timedOut = true;

        /// <summary>What happens afterwards doesn't count.</summary>
        internal void End(ScoreResult score)
        {
            scoreResult = score;
            combatLog ??= RaidReport.LogOf(this);
        }

        /// <summary>Whoever gives up before the boss fights has a result too, without a score.</summary>
        internal BorderBlockadeSubmitRunRequest Report(bool isWon) =>
            frozenSubmitRequest ??= RaidReport.Write(this, combatLog ??= RaidReport.LogOf(this), scoreResult, isWon);

        internal void Confirm(BorderBlockadeSubmitRunResponse answer) => confirmedSubmitResponse = answer;
    }
}
