namespace Varnolo.Online.Kinnet;

/// <summary>More ways to change a house. A listener can find out from the context why a house was updated.</summary>
internal static class CommunityUpdates
{
    private static string? _context;

    extension(Community)
    {
        /// <summary>The context that the caller passed to <c>UpdateHouse</c>, while the listeners for this update are notified. Otherwise null.</summary>
        public static string? Context => _context;

        public static bool IsContext(string? context) => _context == context;

        /// <summary>Sets the context, and returns the previous one so that the caller can restore it. Only <c>UpdateHouse</c> needs this.</summary>
        public static string? SwitchContext(string? context)
        {
            var previous = _context;
            _context = context;
            return previous;
        }
    }

    extension(Community community)
    {
        /// <summary>Changes the current data of a house atomically. The player doesn't have to be a member.</summary>
        public void UpdateHouse<T>(T house, TryChange<T> tryChange, string? context = null) where T : ExtendedHouse, new()
        {
            community.Syncer.UpdateHouse(house, tryChange)
                .Then(() =>
                {
                    var previousContext = Community.SwitchContext(context);
                    community.NotifyHouseUpdated(house);
                    Community.SwitchContext(previousContext);
                    community.RunRule(house, House.Rule.Trigger.DataChange);
                })
                .Catch(_ => community.ReportFail(new Fail.HouseUpdate<T>(house, tryChange)));
        }

        /// <summary>Replaces some parts of the stored data of a house that the player belongs to.</summary>
        /// <param name="parts">The parts to write, for example <c>House.PublicData</c>. If empty, all of them.</param>
        public void UpdateHouse<T>(T house, params IReadOnlyCollection<string> parts) where T : ExtendedHouse =>
            community.UpdateHouse(house, PartNames.Parse(parts), FindTrigger(parts));

        /// <inheritdoc cref="Community.RunRule"/>
        public void RunRules(ExtendedHouse house, House.Rule.Trigger trigger) => community.RunRule(house, trigger);
    }

    /// <summary>Returns the trigger for a change of these parts. If both the internal and the public data change, only the internal data counts.</summary>
    /// <returns>Null if no rules depend on the parts.</returns>
    private static House.Rule.Trigger? FindTrigger(IReadOnlyCollection<string> parts)
    {
        if (parts.Count == 0) return House.Rule.Trigger.DataChange;
        if (parts.Contains(House.InternalData)) return House.Rule.Trigger.HouseDataChange;
        if (parts.Contains(House.PublicData)) return House.Rule.Trigger.ExternalDataChange;
        return null;
    }
}
