using AzureClient;
using TOWN;
using USER;

public partial class GameSparksVisit
{
    public class CLAN
    {
        public List<int> icons = [];
        public string name = "";
        /// <summary>Its place among the most active clans, from 0; -1 for none.</summary>
        public int activity_ranker = -1;
    }

    /// <summary>A town as the back end has sent it.</summary>
    public class VISIT
    {
        /// <summary>False for the rich friend.</summary>
        public bool online;
        public string id = "", name = "";
        public int rank;
        public Town? town;
        public Town2? town2, town3;
        public int town_rank, town_rank2, photo;
        public string photo_url = "";
        public USER.Deco? deco;
        public DecoSlots? deco_slots;
        public USER.Land? land, land2;
        public Work? work;
        public USER.NPC? npc;
        public USER.Guest? guest;
        public MapState? map;
        public List<AZData>? helps;
        public CLAN? clan;
        public int map_id;

        public bool IsEmpty() => id == "";

        public void Reset()
        {
            id = name = photo_url = "";
            rank = photo = 0;
            town = null;
            town2 = town3 = null;
            deco = null;
            deco_slots = null;
            land = land2 = null;
            work = null;
            npc = null;
            guest = null;
            helps = null;
            clan = null;
        }

        public void Read(AZData info)
        {
            Reset();
            id = info.GetString("_id") ?? "";
            name = info.GetString("_name") ?? "";
            rank = Math.Clamp(info.GetIntOrDefault("_rank"), 1, UserHelper.GetRankMax());
            town_rank = info.GetIntOrDefault("_town_rank", 1);
            town_rank2 = info.GetIntOrDefault("_town_rank2", 1);
            photo = info.GetIntOrDefault("_photo");
            photo_url = info.GetString("_photo_url") ?? "";
            ProfileManager.Renew(id, photo, photo_url);
            map_id = info.GetIntOrDefault("_town_index");
            online = !TownRichFriend.Exists(id);
            map = new("USER_Map");
            foreach (var part in info.GetGSDataList("_datas") ?? []) SetData(part);
        }

        public void ReadClan(AZData reply) => clan = reply.GetIntList("clan_icons") is not { } icons ? null : new()
        {
            icons = icons,
            name = reply.GetString("clan_name") ?? "",
            activity_ranker = reply.GetIntOrDefault("clan_activity_ranker", -1),
        };

        /// <summary>Takes over how the owner is by now.</summary>
        public void Refresh(Info info, List<int>? icons, string? clanName)
        {
            (name, rank, town_rank, town_rank2, photo, photo_url) = (info.name, info.rank, info.town_rank, info.town_rank2, info.photo, info.photo_url);
            if (icons == null) clan = null;
            else if (clan is { } his && his.name == clanName) his.icons = icons;
            else clan = new() { icons = icons, name = clanName ?? "" };
        }

        public void SetData(AZData record)
        {
            string? key = record.GetString("key");
            ISaveable? part = key switch
            {
                "USER_Town" => town = new(),
                "USER_Town2" => town2 = new(key),
                "USER_Town3" => town3 = new(key),
                "USER_Work" => work = new(),
                "USER_Land" => land = new(key),
                "USER_Land2" => land2 = new(key),
                "USER_NPC" or "USER_NPC2" => npc = new(key),
                "USER_Guest" or "USER_Guest2" => guest = new(key, key == "USER_Guest2"),
                "USER_Map" => map = new(key),
                "USER_Deco" => deco = new(),
                "USER_DecoSlots" => deco_slots = new(),
                _ => null,
            };
            part?.Load(new GameSparksData(record.GetGSData("data") ?? new()));
        }

        /// <summary>The owner as the town needs him. A part that has not come is that of a new player.</summary>
        public User MakeUser()
        {
            var user = new User { own = false };
            user.info = MakeInfo();
            user.town = town ?? user.town;
            user.town2 = town2 ?? user.town2;
            user.town3 = town3 ?? user.town3;
            user.work = work ?? user.work;
            user.map_state = map ?? user.map_state;
            user.land = land ?? user.land;
            user.land2 = land2 ?? user.land2;
            user.deco_slots = deco_slots ?? user.deco_slots;
            Invite(UserHelper.GetGuest(user, map_id), UserHelper.GetTownRank(user, map_id));
            return user;
        }

        public Info MakeInfo() => new()
        {
            player_id = id,
            name = name,
            rank = rank,
            town_rank = town_rank,
            town_rank2 = town_rank2,
            photo = photo,
            photo_url = photo_url,
        };

        void Invite(USER.Guest guests, int townRank)
        {
            var kinds = GameDatabase.Instance.guests.FindAll(kind => kind.grade == 0 && kind.rank.Bound(rank));
            int wanted = kinds.Count > 0 ? GuestHelper.GetGuestCount(townRank) : 0;
            while (guests.items.Count < wanted)
                guests.items.Add(new() { id = guests.items.Count, data = kinds.GetRandom()!.id });
        }
    }
}
