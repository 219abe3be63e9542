namespace Varnolo.Online.Kinnet;

/// <summary>More ways to read houses. "Retreive" in names means "retrieve".</summary>
internal static class CommunityRetrieval
{
    extension(Community community)
    {
        /// <summary>Reads the public data of any house, and passes it to the listeners.</summary>
        public void RetreiveHouse<T>(string houseId) where T : House, new() => community.Syncer.GetHouse<T>(houseId)
            .Then(community.NotifyHouseRetrieved)
            .Catch(_ => community.ReportFail(new Fail.HouseRetrieve<T>(houseId)));

        /// <summary>Reads all data of a house into the given object, and passes that to the listeners.</summary>
        public void RetreiveExtendedHouse<T>(T house) where T : ExtendedHouse => community.Syncer.RetreiveInternalHouseUnto(house)
            .Then(() =>
            {
                community.NotifyHouseRetrieved(house);
                community.RunRule(house, House.Rule.Trigger.GetHouse);
            })
            .Catch(_ => community.ReportFail(new Fail.HouseRetrieve<T>(house.Id)));

        public void RetreiveExtendedHouse<T>(string houseId) where T : ExtendedHouse, new() => community.RetrieveHouse<T>(houseId);

        public void RetreiveExtendedHouses<T>(IEnumerable<string> houseIds) where T : ExtendedHouse, new() => community.RetrieveHouses<T>(houseIds);

        /// <param name="user">If null, the local player.</param>
        public void RetreiveExtendedHouses<T>(ExtendedUser? user = null) where T : ExtendedHouse, new() =>
            community.RetrieveHousesOf<T>(user ?? community.Self!);

        /// <summary>Reads all houses that the player belongs to, whatever their type.</summary>
        public void RetreiveUserExtendedHouses<T>() where T : ExtendedHouse, new() =>
            community.RetrieveHouses<T>(community.Self!.Houses.Select(static house => house.Id!));
    }
}
