using System.Runtime;

GCSettings.LatencyMode = GCLatencyMode.SustainedLowLatency; // As in the real game.
// Plays and saves without a window and ends with one line of JSON. What it can do:
return args switch
{
    ["--runs", string runs] => Runs.Play(int.Parse(runs), seed: 1),
    ["--runs", string runs, "--seed", string seed] => Runs.Play(int.Parse(runs), int.Parse(seed)),
    ["--whole-runs", string runs] => WholeRuns.Play(int.Parse(runs), seed: 1),
    ["--whole-runs", string runs, "--seed", string seed] => WholeRuns.Play(int.Parse(runs), int.Parse(seed)),
    ["--whole-runs", string runs, "--seed", string seed, "--only", string campaign] => WholeRuns.Play(int.Parse(runs), int.Parse(seed), campaign),
    ["--whole-runs", string runs, "--bosses"] => WholeRuns.Play(int.Parse(runs), seed: 1, isOnlyBoss: true),
    ["--whole-runs", string runs, "--bosses", "--seed", string seed, "--only", string campaign] => WholeRuns.Play(int.Parse(runs), int.Parse(seed), campaign, isOnlyBoss: true),
    ["--first-hours", string accounts, "--runs", string runs, "--seed", string seed] => FirstHours.Play(int.Parse(accounts), int.Parse(runs), int.Parse(seed), isCareful: true),
    ["--first-hours", string accounts, "--runs", string runs, "--seed", string seed, "--careless"] => FirstHours.Play(int.Parse(accounts), int.Parse(runs), int.Parse(seed), isCareful: false),
    ["--boards", string changes] => Boards.Play(int.Parse(changes), seed: 1),
    ["--board-kills", string times] => BoardKills.Run(int.Parse(times)),
    ["--treasures", string treasures] => TreasureStops.Run(int.Parse(treasures)),
    ["--board", string folder] => BoardKills.ChangeUntilKilled(folder),
    ["--rooms", string rooms] => RoomRuns.Run(int.Parse(rooms), seed: 1),
    ["--rooms", string rooms, "--seed", string seed] => RoomRuns.Run(int.Parse(rooms), int.Parse(seed)),
    ["--blessed-rooms", string rooms] => BlessedRooms.Run(int.Parse(rooms), seed: 1),
    ["--blessed-rooms", string rooms, "--seed", string seed] => BlessedRooms.Run(int.Parse(rooms), int.Parse(seed)),
    ["--cursed-rooms", string rooms] => CursedRooms.Run(int.Parse(rooms), seed: 1),
    ["--cursed-rooms", string rooms, "--seed", string seed] => CursedRooms.Run(int.Parse(rooms), int.Parse(seed)),
    ["--shop-stops", string stops] => ShopStops.Run(int.Parse(stops)),
    ["--heroes", string rooms] => HeroRooms.Run(int.Parse(rooms)),
    ["--heroes", string rooms, "--only", string heroes] => HeroRooms.Run(int.Parse(rooms), heroes.Split(',')),
    ["--counts", string times] => Counts.Run(int.Parse(times), seed: 1),
    ["--counts", string times, "--seed", string seed] => Counts.Run(int.Parse(times), int.Parse(seed)),
    ["--charge", string seconds] => ChargeTimes.Measure(int.Parse(seconds)),
    ["--loop-kills", string times] => LoopKills.Run(int.Parse(times)),
    ["--continues", string kills] => ContinueKills.Run(int.Parse(kills), seed: 1),
    ["--continues", string kills, "--seed", string seed] => ContinueKills.Run(int.Parse(kills), int.Parse(seed)),
    ["--returns", string returns] => Returns.Play(int.Parse(returns), seed: 1),
    ["--returns", string returns, "--seed", string seed] => Returns.Play(int.Parse(returns), int.Parse(seed)),
    ["--loops", string runs] => Loops.Play(int.Parse(runs), seed: 1),
    ["--loops", string runs, "--seed", string seed] => Loops.Play(int.Parse(runs), int.Parse(seed)),
    ["--walks", string walks] => BossWalks.Run(int.Parse(walks), seed: 1),
    ["--walks", string walks, "--seed", string seed] => BossWalks.Run(int.Parse(walks), int.Parse(seed)),
    ["--touches", string touches] => Touches.Run(int.Parse(touches), seed: 1),
    ["--touches", string touches, "--seed", string seed] => Touches.Run(int.Parse(touches), int.Parse(seed)),
    ["--panel"] => PanelTimes.Measure(),
    ["--panel", string times] => PanelStops.Run(int.Parse(times), seed: 1),
    ["--panel", string times, "--seed", string seed] => PanelStops.Run(int.Parse(times), int.Parse(seed)),
    ["--totems", string waves] => TotemWaves.Run(int.Parse(waves), seed: 1),
    ["--totems", string waves, "--seed", string seed] => TotemWaves.Run(int.Parse(waves), int.Parse(seed)),
    ["--bosses", string times] => BossFights.Run(int.Parse(times)),
    ["--bosses", string times, "--stage", string stage] => BossFights.Run(int.Parse(times), Enum.Parse<StageType>(stage)),
    ["--boss-breaks", string times] => BossBreaks.Run(int.Parse(times), seed: 1),
    ["--boss-breaks", string times, "--stage", string stage] => BossBreaks.Run(int.Parse(times), seed: 1, Enum.Parse<StageType>(stage)),
    ["--boss-breaks", string times, "--stage", string stage, "--seed", string seed] => BossBreaks.Run(int.Parse(times), int.Parse(seed), Enum.Parse<StageType>(stage)),
    ["--card-kills", string times] => CardKills.Run(int.Parse(times)),
    ["--purchases", string runs] => Purchases.Play(int.Parse(runs), seed: 1),
    ["--purchases", string runs, "--seed", string seed] => Purchases.Play(int.Parse(runs), int.Parse(seed)),
    ["--purchase-kills", string times] => await PurchaseKills.Run(int.Parse(times)),
    ["--bargains", string runs] => Bargains.Play(int.Parse(runs), seed: 1),
    ["--gains", string runs] => Bargains.CompareGains(int.Parse(runs), seed: 1),
    ["--bargains", string runs, "--seed", string seed] => Bargains.Play(int.Parse(runs), int.Parse(seed)),
    ["--stages", string stages] => Stages.Walk(int.Parse(stages), seed: 1),
    ["--stages", string stages, "--seed", string seed] => Stages.Walk(int.Parse(stages), int.Parse(seed)),
    ["--companions", string stages] => Stages.Walk(int.Parse(stages), seed: 1, withCompanions: true),
    ["--companions", string stages, "--seed", string seed] => Stages.Walk(int.Parse(stages), int.Parse(seed), withCompanions: true),
    ["--crowd", string seconds] => CrowdTimes.Measure(int.Parse(seconds)),
    ["--crowd", string seconds, "--gains"] => CrowdTimes.Measure(int.Parse(seconds), hasGains: true),
    ["--flights", string seconds] => FlightTimes.Measure(int.Parse(seconds)),
    ["--answers", string seconds] => AnswerTimes.Measure(int.Parse(seconds), "scene-blessings-blows"),
    ["--answers", string seconds, "--scene", string family] => AnswerTimes.Measure(int.Parse(seconds), family),
    ["--flight-cuts", string flights] => FlightCuts.Run(int.Parse(flights), seed: 1),
    ["--flight-cuts", string flights, "--seed", string seed] => FlightCuts.Run(int.Parse(flights), int.Parse(seed)),
    ["--traps", string seconds] => TrapRuns.Run(int.Parse(seconds)),
    ["--loot", string seconds] => LootTimes.Measure(int.Parse(seconds)),
    ["--loot-kills", string kills] => await LootKills.Run(int.Parse(kills)),
    ["--find", string folder, string server, string seed] => LootKills.FindUntilKilled(folder, new Uri(server), int.Parse(seed)),
    ["--claims"] => await ClaimKills.Run(kills: 250),
    ["--claims", string kills] => await ClaimKills.Run(int.Parse(kills)),
    ["--take", string folder, string server, string seed] => ClaimKills.TakeUntilKilled(folder, new Uri(server), int.Parse(seed)),
    ["--break", string minutes] => new Breaker(seed: 1).Run(double.Parse(minutes, System.Globalization.CultureInfo.InvariantCulture)),
    ["--break", string minutes, "--seed", string seed] => new Breaker(int.Parse(seed)).Run(double.Parse(minutes, System.Globalization.CultureInfo.InvariantCulture)),
    ["--kills", string times] => Kills.Run(int.Parse(times)),
    ["--saves", string times] => SaveTimes.Run(int.Parse(times)),
    ["--screens"] => ScreenTimes.Measure(),
    ["--board"] => BoardTimes.Measure(),
    ["--cards"] => CardTimes.Measure(),
    ["--counter"] => CounterTimes.Measure(),
    ["--saves-of", string folder, string times] => SaveTimes.Measure(folder, int.Parse(times)),
    ["--save", string folder] => Kills.SaveUntilKilled(folder),
    ["--queue"] => await QueueKills.Run(kills: 250),
    ["--queue", string kills] => await QueueKills.Run(int.Parse(kills)),
    ["--offline"] => await OfflineWeek.Run(),
    ["--spend", string folder, string server, string seed] => QueueKills.SpendUntilKilled(folder, new Uri(server), int.Parse(seed)),
    ["--load"] => await ServerLoad.Run(),
    ["--server-kills", string times] => await ServerKills.Run(int.Parse(times)),
    ["--liar", string days] => await LiarMonth.Run(int.Parse(days)),
    ["--serve", string file] => await ServerKills.ServeUntilKilled(file),
    _ => Explain(),
};

static int Explain()
{
    Console.Error.WriteLine("""
        --runs N         lets a bot play N runs; --seed S makes them others
        --whole-runs N   lets it play N runs with everything in them, stage by stage and hero by hero, and tells where they end; --seed S as well, then --only "main_001 Normal"; --bosses only their last floors
        --first-hours N --runs R --seed S  lets N new accounts play up to R runs until one has won, and tells floor by floor how strong the hero is, what he meets and who fells him; then --careless
        --boards N       changes boards of both sizes N times, and compares the hero with one built anew from the save
        --board-kills N  kills a game that changes its board N times, and looks for half a change each time
        --board FOLDER   is that game
        --rooms N        lets it fight for N rooms, ends the game in the middle of each, and looks whether a new one goes on; --seed S as well
        --blessed-rooms N  lets it win and lose blessings there, ends each game, and looks what the next one remembers and what stays behind; --seed S as well
        --cursed-rooms N lets it clear N rooms, each under some curses, and measures steps; --seed S as well
        --shop-stops N   cuts the power N times while a hero buys, and looks whether goods, gold and blessings are as in an undisturbed shop
        --heroes N       lets it fight through the same N rooms with each hero, and compares time and deaths with the Warrior's; --only NAME,NAME as well
        --counts N       lets blessings count for a while, closes the game N times, and looks whether every count goes on and the hero is as strong; --seed S as well
        --charge SECONDS measures what a step costs while a hero with all blessings that build up charges beside forty foes
        --loops N        lets it play N runs in a row, from the camp through each result and back; --seed S as well
        --bosses N       lets a careful and a careless bot fight each boss N times, and measures time, warnings and steps; --stage S only that of one
        --boss-breaks N  breaks off N fights with each boss at any moment of his skills, looks what he leaves behind, and measures steps; --stage S only that of one, then --seed S as well
        --walks N        lets it wander N times towards bosses who are held back, and looks whether each comes out; --seed S as well
        --touches N      touches the screen N times at random, and looks whether a direction is still held or the hero locked; --seed S as well
        --panel          measures how long each page of the developer panel takes to open and to scroll, and the game while it is closed
        --panel N        opens and closes the developer panel at N moments of play, and looks whether all goes on as it was; --seed S as well
        --totems N       calls N waves out of totems and calls them off at any moment, and looks what is left of them; --seed S as well
        --loop-kills N   cuts the power N times between the camp and the end of a run, and looks what the account still has
        --continues N    cuts the power N times in runs, and looks whether each goes on once, as the disk has it; --seed S as well
        --card-kills N   cuts the power N times around a choice of karma cards, and looks whether each level was answered once
        --purchases N    goes out N times and spends the karma at Hazel's counter in between, and looks whether each run has what was bought for it; --seed S as well
        --purchase-kills N  cuts the power N times while somebody buys there, and looks whether he has paid for what he has
        --gains N        plays N stages with each gain of a karma card alone, and compares how far a bot gets with it
        --bargains N     plays N stages twice, with a bot that takes any karma card and one that takes none, and compares how far they get
        --stages N       lets it walk through N stages from the first floor to the boss, and measures what each costs; --seed S as well
        --companions N   walks through N stages with all blessings that stay with the hero, wins and loses them, dies and rises; --seed S as well
        --crowd SECONDS  measures what a step costs with forty enemies and two hundred arrows, and once they are calm; with --gains the hero has all that karma cards give
        --flights SECONDS measures what two hundred weapons in the air add to a step among forty foes, kind by kind
        --answers SECONDS measures what a step costs with all blessings that answer blows at once, and whether they come to rest; --scene S another family
        --flight-cuts N  throws N weapons, takes away their target, caster or room at any moment, and looks what is left; --seed S as well
        --traps SECONDS  lets a hero only dodge, and then only stand, in each room with traps, and measures what fifty traps cost
        --loot SECONDS   measures what two hundred things on the ground cost, and fifty coins that burst out at once
        --loot-kills N   finds and uses things on a bad line, kills the game N times meanwhile, and compares what device and server count
        --find F S SEED  is that game, with its folder and its server
        --claims         takes, exchanges and eats 10,000 times on a line that loses, delays, doubles and refuses, kills the game 250 times meanwhile, and compares what device and server count
        --take F S SEED  is that game, with its folder and its server
        --break MINUTES  tries to break whatever the content holds, with damaged files, power cuts, a jumping clock and random input
        --kills N        kills a game that saves without pause N times, and looks for its save each time
        --save FOLDER    is that game
        --queue          spends 10,000 gems on a bad line, kills the game 250 times meanwhile, and compares what device and server count
        --offline        plays a week without a line, with 2,000 changes, and measures the game while the server learns of them
        --spend F S SEED is that game, with its folder and its server
        --load           lets 64 players play on a server without pause, and measures how long they wait
        --server-kills N kills a server that is being asked N times, and looks for all that it had answered
        --serve FILE     is that server
        --liar DAYS      lets a liar and an honest bot play through the same days, and compares what they own
        --saves N        measures how long N late-game saves keep the game waiting
        --screens        measures how long popups and a long list keep the game waiting when they are first opened
        --cards          measures how long the choice of karma cards takes to open, and what its longest step costs
        --counter        measures what it costs when Hazel's counter opens, and when something is bought there
        --board          measures how long the board takes to open and four lines to burst, and what it allocates at rest
        """);
    return 2;
}
